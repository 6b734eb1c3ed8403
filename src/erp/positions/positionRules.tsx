/*
 * Tells the editable grid which class a row gets, what replaces the content of certain cells and
 * which cells can be edited. The kind of the position decides, and the first matching check wins.
 */
import { Scissors } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import type { RowRules } from '../grid/EditableRow.tsx'
import { AddPosition } from './AddPosition.tsx'
import { canEdit, isPageBreak, isPlaceholder, isSum } from './positionKinds.ts'
import type { Position } from './positionRows.ts'
import css from './positions.module.css'

/** How the rows of a document differ from one another in the grid. */
export const positionRules: RowRules = {
  canEdit,
  // The placeholder is itself a `TEXTZEILE`, so only its flag sets it apart.
  className: (position) => {
    if (isPlaceholder(position)) return css.new
    if (isPageBreak(position)) return css.break
    if (isSum(position)) return css.sum
    if (position.positionKind === 'TITEL') return css.title
    return position.insteadOfTotalPrice ? css.instead : undefined
  },
  content: (position, column, isOpen) => {
    const isNew = isPlaceholder(position)
    if (column === 'longtext' && isNew) return <AddPosition isOpen={isOpen} />
    // While the article is not found, the description offers the entry component again, now with
    // the position; `canEdit` blocks the normal editor meanwhile.
    if (column === 'longtext' && position.searchText) return <AddPosition position={position as Position} />
    if (isPageBreak(position)) return column === 'longtext' ? <PageBreak /> : null
    // The placeholder's other cells are null, while ordinary rows get undefined because nothing is
    // replaced.
    return isNew ? null : undefined
  },
}

function PageBreak() {
  const t = useT()
  return (
    <span className={css.breakText}>
      <Scissors size={16} />
      {t('COMMON.PAGE_BREAK')}
    </span>
  )
}
