/*
 * Lists earlier keywords as buttons, with one below them that clears the list. The panel keeps no
 * state: the history comes in as a prop, and taps go straight to the logic.
 */
import type { SearchPageLogic } from '../../logic/search/search_page_logic'
import { binPath, LineIcon } from '../common/icons/line_icon'
import css from './search_history_panel.module.css'

interface SearchHistoryPanelProps {
  readonly logic: SearchPageLogic
  /**
   * Shown in the order given. Each keyword is the key of its row, so the list must be free of
   * duplicates. When it is empty, only the clear button is left.
   */
  readonly history: readonly string[]
}

const clockPath = 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 7.5V12l3 2'

/** The keywords of before; a tap searches for one again. */
export const SearchHistoryPanel = ({ logic, history }: SearchHistoryPanelProps) => (
  <div class={css.panel} data-key="search_history_panel">
    {history.map((keyword) => (
      <button
        key={keyword}
        type="button"
        class={css.row}
        data-ink=""
        data-key={`search_history_item_${keyword}`}
        onClick={() => logic.submitSearch(keyword)}
      >
        <LineIcon path={clockPath} size={18} />
        <span class={css.keyword}>{keyword}</span>
      </button>
    ))}
    <button
      type="button"
      class={css.clear}
      data-ink=""
      data-key="search_history_clear_button"
      onClick={() => logic.clearHistory()}
    >
      <LineIcon path={binPath} size={16} />
      清空搜索记录
    </button>
  </div>
)
