import { useT } from '../../i18n/texts.ts'
import type { CellProps } from '../../tables/schema.ts'
import { ExclamationIcon } from '../../ui/icons.tsx'
import css from './activities.module.css'

/** Tasks say in tens whether they were read: 2 and 12 are both high. A ticket's high priority is 1. */
const highest = { task: 2, ticket: 1 }

const priorityCell = (entity: keyof typeof highest) =>
  function PriorityCell({ value }: CellProps<number>) {
    const t = useT()
    const isHigh = value % 10 === highest[entity]
    return value ? <span className={css.priority}>{isHigh && <ExclamationIcon title={t('COMMON.HIGH')} />}</span> : null
  }

export const TaskPriorityCell = priorityCell('task')
export const TicketPriorityCell = priorityCell('ticket')
