/*
 * Adapts a found or recommended user to the common social row, adding the display ID as detail and
 * opening the user through the search logic on a tap.
 */
import type { SearchPageLogic } from '../../logic/search/search_page_logic'
import type { SearchUserSummary } from '../../model/search/search_users'
import { SocialUserRow } from '../common/social/social_user_row'

interface SearchUserRowProps {
  readonly logic: SearchPageLogic
  readonly user: SearchUserSummary
  /**
   * Tells rows of different lists apart, as the same user may be both found and recommended.
   */
  readonly keyPrefix: string
}

export const SearchUserRow = ({ logic, user, keyPrefix }: SearchUserRowProps) => (
  <SocialUserRow
    record={{ id: user.userId, user }}
    keyPrefix={keyPrefix}
    detail={<span>{user.displayIdText}</span>}
    onTap={() => void logic.openUser(user)}
  />
)
