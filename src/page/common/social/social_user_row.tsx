/*
 * Fits a social record to the common `PersonRow`: the id comes from the record, the name and the
 * avatar from the user in it, and the other props pass through unchanged.
 */
import type { ComponentChild } from 'preact'
import type { SocialUser } from '../../../model/social/social_records'
import { AdaptiveDecoratedAvatar } from '../avatar/adaptive_decorated_avatar'
import { PersonRow } from './person_list'

interface SocialUserRowProps {
  readonly record: {
    /**
     * Ends the keys of the row, so it must differ within a list: "fans" and 7 give
     * "fans_avatar_7".
     */
    readonly id: string
    readonly user: Pick<SocialUser, 'displayName' | 'avatarUrl' | 'avatarFrameUrl'>
  }
  readonly keyPrefix: string
  readonly detail: ComponentChild
  readonly action?: ComponentChild
  readonly onTap: () => void
}

export const SocialUserRow = ({ record: { id, user }, keyPrefix, ...row }: SocialUserRowProps) => (
  <PersonRow
    {...row}
    id={id}
    keyPrefix={keyPrefix}
    name={user.displayName}
    avatar={
      <AdaptiveDecoratedAvatar
        scene="listLarge"
        size={60}
        avatarUrl={user.avatarUrl}
        avatarFrameUrl={user.avatarFrameUrl}
        name={user.displayName}
        dataKey={`${keyPrefix}_avatar_${id}`}
      />
    }
  />
)
