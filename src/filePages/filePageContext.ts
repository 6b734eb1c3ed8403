import { createContext } from 'react'
import type { FileViewMode } from '../core/settings/catalogue.ts'
import { useRequired } from '../lib/useRequired.ts'
import type { EntityType } from '../model/index.ts'
import type { FileOwner } from './layoutWidgets.ts'

export type FileType = FileOwner['type']

export interface FileItem {
  entity: EntityType
  id: number | string
  /** Takes back the choice where it was made. */
  release?: () => void
}

/** A short text that concerns everybody who deals with this customer, supplier or project. */
export interface PostIt {
  body: string | null
  date: string | null
  user?: { displayName: string | null } | null
}
export const postItFields = { id: null, date: null, body: null, user: { id: null, displayName: null } } as const

/** The customer, supplier or project whose page is open, and what somebody has chosen there. */
export interface ShownFile extends FileOwner {
  name?: string
  /** The server does not know it, or no longer. */
  isMissing: boolean
  /** Of a company. */
  website?: string | null
  /** Those below a project: what is filed with them belongs to it, too. */
  childProjects?: readonly { id: number; name: string | null }[]
  contactName?: string | null
  /** Its address, below which forms and lists open. */
  path: string
  chooseContact: (id: number | undefined) => void
  /** On a small screen the facts of the record have a view of their own. */
  isBaseDataOpen: boolean
  openBaseData: (isOpen: boolean) => void
  /** A record of one of the lists, of which more is shown. */
  item: FileItem | undefined
  choose: (item: FileItem | undefined) => void
  viewMode: FileViewMode
  /** Undefined until it is known; null when there is none. */
  note: PostIt | null | undefined
  isNoteOpen: boolean
  openNote: (isOpen: boolean) => void
}

export const FilePageContext = createContext<ShownFile | null>(null)

export const useFilePage = () =>
  useRequired(FilePageContext, 'useFilePage must be used on the page of a customer, supplier or project')
