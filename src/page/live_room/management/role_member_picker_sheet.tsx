/*
 * Shows a searchable list of candidates in a bottom sheet and hands back the one whose button is
 * tapped. The tap closes the sheet with that member, which becomes the promise's result; leaving
 * it otherwise gives undefined. Nothing is granted here, so the caller decides what the choice
 * leads to. Filtering happens on the list passed in, with no request to the back end.
 */
import { useState } from 'preact/hooks'
import { TextController } from '../../../lib_base/controller/text_controller'
import type { Route } from '../../../lib_base/routers/route'
import { XButton } from '../../../lib_base/widgets/basic/x_button'
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import type { LiveRoomRoleMember } from '../../../model/live_room/people/live_room_role_member'
import { SearchField } from '../../common/search/search_field'
import { MemberList, MemberRow } from './member_list'
import css from './role_member_picker_sheet.module.css'

interface PickerTexts {
  /**
   * Serves twice, as the heading and as the barrier's label.
   */
  readonly title: string
  /** For when there is nobody to choose from. */
  readonly empty: string
}

/** Lets the user choose one of those who could be given a role. */
export const showLiveRoomRoleMemberPickerSheet = (
  page: Route,
  candidates: readonly LiveRoomRoleMember[],
  texts: PickerTexts,
): Promise<LiveRoomRoleMember | undefined> =>
  XDialog.showBottomSheet({
    page,
    barrierLabel: texts.title,
    // Closing the sheet with the member is what settles the promise, so `Picker` needs to know
    // nothing of routes.
    builder: (sheet) => (
      <XBottomDialogSheet
        surfaceKey="live_room_role_member_picker_sheet"
        title={texts.title}
        titleStyle={{ color: '#ffffff' }}
        backgroundColor="#0e0718"
        headerPadding={{ left: 15, top: 24, right: 15 }}
        bodyPadding={{ left: 15, top: 16, right: 15, bottom: 15 }}
      >
        <Picker candidates={candidates} empty={texts.empty} onChoose={(member) => sheet.close(member)} />
      </XBottomDialogSheet>
    ),
  })

interface PickerProps {
  /**
   * Searched and shown in the order given.
   */
  readonly candidates: readonly LiveRoomRoleMember[]
  readonly empty: string
  /**
   * Gets the member object as it was passed in, not the trimmed id that the row shows.
   */
  readonly onChoose: (member: LiveRoomRoleMember) => void
}

function Picker({ candidates, empty, onChoose }: PickerProps) {
  // The initializer function makes one controller for the life of the picker; one made on each
  // render would lose what was typed.
  const [search] = useState(() => new TextController())
  // Blank input comes out as '', which every text includes, so the whole list is shown.
  const query = search.text.trim().toLowerCase()
  // Matches any part of the id or of the name, without regard to case. Typing ' An' gives 'an',
  // which finds 'Dana' by name and 'an77' by id.
  const found = candidates.filter(({ userId, displayName }) =>
    [userId, displayName].some((text) => text.trim().toLowerCase().includes(query)),
  )
  // An empty list has two reasons, told apart by the query: without one there are no candidates at
  // all, and the caller's text is shown; with one the search found none.
  return (
    <div class={css.panel} data-key="live_room_role_member_picker_list">
      <SearchField
        controller={search}
        class={css.search}
        placeholder="输入ID查找"
        dataKey="live_room_role_member_picker_search_field"
        clearKey="live_room_role_member_picker_search_clear_button"
      />
      <MemberList
        empty={found.length === 0 && (query === '' ? empty : '未找到匹配的成员')}
        emptyKey="live_room_role_member_picker_empty"
      >
        {found.map((member) => {
          // Trimmed once for the row's key, its label and its data keys. A blank id still gets a
          // row, with a note in place of the number.
          const userId = member.userId.trim()
          return (
            <MemberRow
              key={userId}
              member={member}
              avatarSize={50}
              note={<span>{userId === '' ? 'ID 暂未同步' : `ID: ${userId}`}</span>}
              dataKey={`live_room_role_member_picker_row_${userId}`}
            >
              <XButton
                variant="primaryGradient"
                class={css.choose}
                text="添加"
                dataKey={`live_room_role_member_picker_action_${userId}`}
                onPressed={() => onChoose(member)}
              />
            </MemberRow>
          )
        })}
      </MemberList>
    </div>
  )
}
