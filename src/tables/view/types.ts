import type { ReactNode } from 'react'
import type { DeleteResult } from '../../data/deleting.ts'
import type { Action } from '../../ui/buttons/actions.ts'
import type { Conversion } from '../../ui/layers/ConvertPopover.tsx'

export type RecordId = number | string

type Allowance = Pick<Action, 'disabled' | 'disableReason'>

export interface TableAction extends Allowance {
  /** Without an id the selected record is meant. */
  handler: (id?: RecordId) => void
  getHref?: (id?: RecordId) => string
}

export interface RemoveAction extends Allowance {
  /** Gets the ids of records, never of rows, after the user has agreed. What it answers as refused is shown. */
  handler: (ids: RecordId[]) => Promise<DeleteResult | undefined>
  /** The most records that may go at once. */
  maxCount?: number
  canDeleteEntity?: (id: RecordId) => { value: boolean; preventMessage?: string }
}

/** What can be done with the records of a list; toolbar, context menu and phone menu offer what is there. */
export interface TableActions {
  add?: TableAction
  edit?: TableAction
  remove?: RemoveAction
  clone?: TableAction
  /** Takes the selected record over into one of another kind. */
  convert?: Conversion
  /** Absent counts as true. */
  groupingEnabled?: boolean
  resetColumns?: () => void
  /** Puts the list, as it is filtered now, on the home page. */
  createWidget?: () => void
  custom?: CustomActions
  openInNewTab?: { getPath: (id: RecordId) => string | undefined }
}

export interface TableAreas {
  left?: { content: ReactNode; resizable?: boolean; collapseConfig?: { title: string } }
  right?: { content: ReactNode; onClose?: () => void }
  top?: { content: ReactNode }
  center?: { content: ReactNode }
  bottom?: { content: ReactNode }
}

export type CustomActionSection = 'toolbar' | 'mobile' | 'preview'

/** An action that only one list has. Its list knows which records are selected. */
export interface CustomAction extends Action {
  actionKey: string
  /** For which selection it is offered. */
  mode: 'always' | 'oneSelected' | 'someSelected'
  /** Where it is offered; absent means everywhere. */
  sections?: readonly CustomActionSection[]
  /** The toolbar shows the title beside the icon. */
  hasText?: boolean
}

export interface CustomActions {
  left?: readonly CustomAction[]
  hideDivider?: boolean
}
