import type { ReactNode } from 'react'
import type { DeleteResult } from '../../data/deleting.ts'
import type { Action } from '../../ui/buttons/actions.ts'
import type { Conversion } from '../../ui/layers/ConvertPopover.tsx'

export type RecordId = number | string

type Allowance = Pick<Action, 'disabled' | 'disableReason'>

export interface TableAction extends Allowance {
  /** Without an id the action applies to the selected record. */
  handler: (id?: RecordId) => void
  getHref?: (id?: RecordId) => string
  /** Loads what the action is going to need. */
  prepare?: (id: RecordId) => void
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
  clone?: TableAction
  /** Converts the selected record into one of another kind. */
  convert?: Conversion
  /** Defaults to true. */
  groupingEnabled?: boolean
  resetColumns?: () => void
  /** Adds the list with its current filters to the home page. */
  createWidget?: () => void
  custom?: CustomActions
  openInNewTab?: { getPath: (id: RecordId) => string | undefined }
}

export interface TableAreas {
  /** With a title, which names its button, the area can be closed. */
  left?: { content: ReactNode; title?: string }
  right?: { content: ReactNode; onClose?: () => void }
  top?: { content: ReactNode }
  center?: { content: ReactNode }
  bottom?: { content: ReactNode }
}

type CustomActionSection = 'toolbar' | 'mobile' | 'preview'
/** "selection" is the bar for several selected records. It offers those of the toolbar that work on all of them. */
export type ActionPlace = CustomActionSection | 'selection'

/** An action that only one list has. The list itself passes the selected records to it. */
export interface CustomAction extends Action {
  actionKey: string
  /** For which selection it is offered. */
  mode: 'always' | 'oneSelected' | 'someSelected'
  /** The places that offer the action; defaults to all. */
  sections?: readonly CustomActionSection[]
  /** The toolbar shows the title beside the icon. */
  hasText?: boolean
  /** The most important action of the list: its icon button is filled. */
  strong?: boolean
  /** On phones it takes the place of the button for new records instead of one in the menu. */
  atHand?: boolean
}

interface CustomActions {
  left?: readonly CustomAction[]
}
