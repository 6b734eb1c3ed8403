import type { ComponentType, MouseEvent, ReactNode, Ref } from 'react'
import type { DeleteResult } from '../../data/deleting.ts'
import type { Conversion } from '../../ui/layers/ConvertPopover.tsx'

export type RecordId = number | string

interface Allowance {
  disabled?: boolean
  disableReason?: string
}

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
  export?: (ids: RecordId[]) => void
  transform?: (ids: RecordId[]) => void
  clone?: TableAction
  /** Takes the selected record over into one of another kind. */
  convert?: Conversion
  openPaymentMask?: TableAction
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
/** "selection" is the bar for several selected records. It offers those of the toolbar that work on all of them. */
export type ActionPlace = CustomActionSection | 'selection'

/** An action of one list. "Add" is always offered, "Edit" for one selected record, "Delete" for one or more. */
export interface CustomAction extends Allowance {
  actionKey: string
  IconComponent: ComponentType<{ size?: number }>
  title: string
  /** Makes it an icon button with this tooltip. */
  tooltip?: string
  mode: 'Add' | 'Edit' | 'Delete'
  /** "Delete" gets all selected ids and records, the others the first. */
  // biome-ignore lint/suspicious/noExplicitAny: one id or several, by mode
  handler?: (ids: any, event: MouseEvent, data: any) => void
  // biome-ignore lint/suspicious/noExplicitAny: one id or several, by mode
  getHref?: (ids: any) => string
  /** Where it is offered; absent means everywhere. */
  sections?: CustomActionSection[]
  rootRef?: Ref<HTMLElement>
}

export interface CustomActions {
  left?: CustomAction[]
  right?: CustomAction[]
  hideDivider?: boolean
}
