import { useT } from '../../i18n/texts.ts'
import { enumerationText } from '../../pickers/enumerations.tsx'
import type { CellProps } from '../../tables/columns.ts'
import { ExclamationIcon } from '../../ui/look/icons.tsx'
import css from './activities.module.css'

/** Marks only high priority. For tasks that is 2, or 12 if the task is unread; for tickets it is 1. */
const priorityCell = (name: 'priority' | 'taskPriority', highest: number) =>
  function PriorityCell({ value, row }: CellProps<number>) {
    const t = useT()
    if (row.original.isGrouped) return enumerationText(name, value)
    const isHigh = value % 10 === highest
    return value ? <span className={css.priority}>{isHigh && <ExclamationIcon title={t('COMMON.HIGH')} />}</span> : null
  }

export const TaskPriorityCell = priorityCell('taskPriority', 2)
export const TicketPriorityCell = priorityCell('priority', 1)
