import { createContext } from 'react'
import type { FileViewMode } from '../core/settings/catalogue.ts'
import { useRequired } from '../lib/useRequired.ts'
import type { EntityType } from '../model/index.ts'
import type { FileOwner } from './layoutWidgets.ts'

export type FileType = FileOwner['type']

export interface FileItem {
  entity: EntityType
  id: number | string
  /** Clears the selection in the list. */
  release?: () => void
}

/** A short note for everyone who works with this customer, supplier or project. */
export interface PostIt {
  body: string | null
  date: string | null
  user?: { displayName: string | null } | null
}
export const postItFields = { id: null, date: null, body: null, user: { id: null, displayName: null } } as const

/** The contact details of a company. */
export const reachFields = {
  phoneNumber: null,
  mobileNumber: null,
  eMail: null,
  website: null,
  street: null,
  postalCode: null,
  city: null,
} as const
export type Reach = Partial<Record<keyof typeof reachFields, string | null>>

/** The open customer, supplier or project, and what the user has selected there. */
export interface ShownFile extends FileOwner {
  name?: string
  /** The name, or until it is loaded the one that the user has last seen. */
  title?: string
  /** The record is loading. */
  isComing: boolean
  reach?: Reach
  /** The record does not exist or was deleted. */
  isMissing: boolean
  isClosed: boolean
  /** The user may change the record, including its yellow note. */
  mayEdit: boolean
  /** The sub-projects of a project. Their records are shown, too. */
  childProjects?: readonly { id: number; name: string | null }[]
  contactName?: string | null
  /** The address of the page. Forms and lists open below it. */
  path: string
  chooseContact: (id: number | undefined) => void
  /** On small screens the details have their own view. */
  isBaseDataOpen: boolean
  openBaseData: (isOpen: boolean) => void
  /** The record that is shown in the preview. */
  item: FileItem | undefined
  choose: (item: FileItem | undefined) => void
  viewMode: FileViewMode
  /** Undefined while it is loading, null if there is none. */
  note: PostIt | null | undefined
  isNoteOpen: boolean
  openNote: (isOpen: boolean) => void
}

export const FilePageContext = createContext<ShownFile | null>(null)

export const useFilePage = () =>
  useRequired(FilePageContext, 'useFilePage must be used on the page of a customer, supplier or project')
