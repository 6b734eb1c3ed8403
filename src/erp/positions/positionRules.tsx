import { Scissors } from 'lucide-react'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import type { RowRules } from '../grid/EditableRow.tsx'
import { AddPosition } from './AddPosition.tsx'
import { canEdit, isPageBreak, isSum } from './positionKinds.ts'
import css from './positions.module.css'
import { NEW_ROW } from './usePositions.ts'

/** How the rows of a document differ from one another in the grid. */
export const positionRules: RowRules = {
  canEdit,
  className: (position) => {
    if (position.key === NEW_ROW) return css.new
    if (isPageBreak(position)) return css.break
    if (isSum(position)) return css.sum
    if (position.positionKind === 'TITEL') return css.title
    return position.insteadOfTotalPrice ? css.instead : undefined
  },
  content: (position, column, isOpen) => {
    const Content = contentOf(position)
    return Content && (column === 'longtext' ? <Content isOpen={isOpen} /> : null)
  },
}

const contentOf = (position: AnyRecord) =>
  position.key === NEW_ROW ? AddPosition : isPageBreak(position) ? PageBreak : undefined

function PageBreak() {
  const t = useT()
  return (
    <span className={css.breakText}>
      <Scissors size={16} />
      {t('COMMON.PAGE_BREAK')}
    </span>
  )
}
