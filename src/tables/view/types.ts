import type { ComponentType, MouseEvent, ReactNode, Ref } from 'react'
import type { DeleteResult } from '../../data/deleting.ts'
import type { Conversion } from '../../ui/layers/ConvertPopover.tsx'

export type RecordId = number | string

interface Allowance {
  disabled?: boolean
  disableReason?: string
}

export interface TableAction extends Allowance {
  /** Without an id the action applies to the selected record. */
  handler: (id?: RecordId) => void
  getHref?: (id?: RecordId) => string
}

export interface RemoveAction extends Allowance {
  /**
   * Called with record ids (not row ids) after the user has confirmed. Refused records in the result are shown to the
   * user.
   */
  handler: (ids: RecordId[]) => Promise<DeleteResult | undefined>
  /** The highest number of records that can be deleted at once. */
  maxCount?: number
  canDeleteEntity?: (id: RecordId) => { value: boolean; preventMessage?: string }
}

/** The actions for the records of a list. Toolbar, context menu and phone menu offer those that are defined. */
export interface TableActions {
  add?: TableAction
  edit?: TableAction
  remove?: RemoveAction
  export?: (ids: RecordId[]) => void
  transform?: (ids: RecordId[]) => void
  clone?: TableAction
  /** Converts the selected record into one of another kind. */
  convert?: Conversion
  openPaymentMask?: TableAction
  /** Defaults to true. */
  groupingEnabled?: boolean
  resetColumns?: () => void
  /** Adds the list with its current filters to the home page. */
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

/** An action of one list. "Add" is always offered, "Edit" for one selected record, "Delete" for one or more. */
export interface CustomAction extends Allowance {
  actionKey: string
  IconComponent: ComponentType<{ size?: number }>
  title: string
  /** Shows the action as an icon button with this tooltip. */
  tooltip?: string
  mode: 'Add' | 'Edit' | 'Delete'
  /** "Delete" receives all selected ids and records, the others the first. */
  // biome-ignore lint/suspicious/noExplicitAny: one id or several, depending on the mode
  handler?: (ids: any, event: MouseEvent, data: any) => void
  // biome-ignore lint/suspicious/noExplicitAny: one id or several, depending on the mode
  getHref?: (ids: any) => string
  /** The places that offer the action; defaults to all. */
  sections?: CustomActionSection[]
  rootRef?: Ref<HTMLElement>
}

export interface CustomActions {
  left?: CustomAction[]
  right?: CustomAction[]
  hideDivider?: boolean
}
