import type { ComponentType, ReactNode } from 'react'
import type { CustomFieldOwner } from '../../data/customFields.tsx'
import type { TemporaryFileUpload } from '../../data/files.tsx'
import type { EntityJsonSchema } from '../../data/jsonSchemas.tsx'
import type { AnyRequest } from '../../data/request.ts'
import type { Relations, SaveResult } from '../../data/save.ts'
import type { ParsedServerError } from '../../data/serverErrors.ts'
import { type TextKey, t } from '../../i18n/texts.ts'
import type { DataShape, Known } from '../../model/fields.ts'
import type { EntityType } from '../../model/index.ts'
import type { ObjectType } from '../../model/objectTypes.ts'
import type { MaskConfig, MaskRights } from '../mask.tsx'
import type { FieldEffect, IdLink } from './fieldEffects.ts'
import { type RecordRules, rulesOnScreen } from './record.ts'
import type { StandardTab } from './standardTabs.ts'
import type { NewRecord, TakenOver } from './useNewRecord.ts'
import type { FormValues, ValuesOf } from './values.ts'

/** Stands for a default that is still on its way: the new record is not saved before it has come. */
export const COMING = Symbol('coming')

/**
 * What is particular to one form. `EntityForm` does the rest: it loads, presets, locks, validates, guards unsaved
 * changes, sends only what changed, and closes. Members that begin with "use" are hooks, called in every render.
 */
export interface FormDefinition<E extends EntityType = EntityType> {
  entity: E
  /** The rules that apply on all screens. `idLinks`, `effects` and `check` add rules for this form only. */
  record?: RecordRules<E>
  /** What is loaded, and answered by the save. Custom fields come by themselves. `fieldsOf` shows nothing else. */
  fields: DataShape<E>
  /** Further variables of the request that loads the record. */
  vars?: AnyRequest['vars']
  /** Those that every form has alike are called by their name. The tab of the custom fields comes by itself. */
  tabs: (FormTab<E> | StandardTab)[]
  /** A few fields in a narrow drawer: a single tab is not named, and nobody wants to see it over the whole screen. */
  isSmall?: boolean
  /** The one that is open at first, where it is not the first. */
  firstTab?: string
  /** Without it the name of the entity. */
  title?: (record: ValuesOf<E>, mask: MaskConfig) => string
  /** The second line of the header; without it the record's name. */
  subTitle?: (record: ValuesOf<E>) => string
  /** What the browser's tab says behind the title; otherwise the same. */
  pageTitle?: (record: ValuesOf<E>) => string | null | undefined
  /** Further buttons in the header, before the one that saves, which is handed in: a form may put it elsewhere. */
  Actions?: ComponentType<{ children: ReactNode }>
  /** What stands behind the three dots in place of deleting the record. */
  Menu?: ComponentType
  /** Drawn below the title: what has to be known of the record before it is read. */
  Notice?: ComponentType

  /** What becomes of a stored record before it is shown. */
  read?: (record: FormValues) => FormValues
  /**
   * The values of a new record. Over them lie those of the record it is made from, and what the opening screen says.
   * What arrives late fills only the fields that nobody has touched; where it must not be missing, `COMING` says so.
   */
  useDefaults?: (mask: MaskConfig) => ValuesOf<E>
  /**
   * What a new record takes over from the one it is made from, a record of `entity`, where its own fields are called
   * otherwise than those of `TakenOver`. False: nothing, for whoever makes the record knows that himself.
   */
  takeOver?: false | ((from: TakenOver, entity: EntityType) => ValuesOf<E>)
  /** What becomes of the values with which another screen opens the form. */
  presets?: (given: FormValues) => FormValues
  /** What follows from all these values together; `given` are those of the opening screen. */
  complete?: (values: ValuesOf<E>, given: FormValues) => ValuesOf<E>
  /** Where the ids of picked records go: only these reach the server. */
  idLinks?: { [field in keyof ValuesOf<E> | `${string}.${string}`]?: IdLink<E> }
  /** What else changes when a field does. Dotted names are possible. */
  effects?: { [field in keyof ValuesOf<E> | `${string}.${string}`]?: FieldEffect<E> }

  /** Conditions beside the id under which the record is found. */
  filter?: (mask: MaskConfig) => FormValues[]
  /** The kind under which the record is locked and deleted, where the entity has several. */
  objectType?: (mask: MaskConfig) => ObjectType
  /** Whose custom fields are shown, where the entity has several kinds. */
  customFieldsOf?: (mask: MaskConfig) => CustomFieldOwner
  /** Why nobody can change the record, whoever may. */
  useLockReason?: () => string | undefined
  /** Without it the permission rules of the entity hold. */
  useRights?: (mask: MaskConfig, record: FormValues | undefined) => MaskRights

  /** Where the server's schema asks for more than its own operations do. */
  relaxed?: (schema: EntityJsonSchema) => EntityJsonSchema
  /** What is wrong beside what the server's schema says: messages by field. `opened` are the values at the beginning. */
  check?: (values: ValuesOf<E>, opened: ValuesOf<E>) => { [field in keyof ValuesOf<E>]?: string | false }
  /** Asked before a new record is sent; false keeps the form as it is. */
  useConfirmCreate?: (mask: MaskConfig) => (values: ValuesOf<E>) => Promise<boolean>
  /** The last word on what is sent: all values of a new record, the id and the changed fields of an existing one. */
  input?: (input: ValuesOf<E>, change: FormChange<E>) => FormValues
  /** The field with the record's files, each loaded as `attachment` says. The tab for them is called by name. */
  attachments?: keyof ValuesOf<E> & string
  /** How new files travel that are the record itself and no attachments. Only a new record takes some. */
  uploads?: (files: readonly TemporaryFileUpload[], change: FormChange<E>) => Relations
  /** How many bytes they may have together. */
  maxAttachmentTotalSize?: number
  /** How many of them there can be. */
  maxFiles?: number
  /** The server gives those that it has no other names. */
  keepsFileNames?: boolean
  /** Whether files can be dropped on it; without it, whenever it can be changed. */
  takesFiles?: (record: ValuesOf<E>) => boolean
  /** The lists that travel beside the fields; `listChanges` tells what has changed in one. */
  relations?: (change: FormChange<E>) => Relations
  /** Beside which field a refusal stands, where the server names none or another. */
  fieldOfError?: (error: ParsedServerError) => (keyof ValuesOf<E> & string) | undefined

  /** For records that are made or kept elsewhere, in place of loading them by their id. */
  useSource?: (mask: MaskConfig, form: FormDefinition, created: NewRecord) => FormSource
  /** In place of the ordinary upsert. */
  useSave?: (mask: MaskConfig, form: FormDefinition) => (change: FormChange<E>) => Promise<FormSaveResult>

  /** Drawn around the tabs, inside the form: contexts of its sections, and what goes on whatever tab is open. */
  Frame?: ComponentType<{ children: ReactNode }>
}

export interface FormTab<E extends EntityType = EntityType> {
  value: string
  label: TextKey
  /** Without content the tab is there but cannot be chosen. */
  content?: ComponentType
  /** Is not there on a small screen. */
  needsRoom?: boolean
  /** Cannot be chosen before the record is saved. */
  needsRecord?: boolean
  isShown?: (values: ValuesOf<E>) => boolean
}

export interface FormChange<E extends EntityType = EntityType> {
  mask: MaskConfig
  values: ValuesOf<E>
  /** What the server has; nothing of a new record. */
  stored: ValuesOf<E>
}

export type FormSaveResult = SaveResult & {
  /** More has been typed than was saved: the form stays open. */
  goesOn?: boolean
  /** Where several records were to be saved and some were refused: the values with which the next try saves only these. */
  left?: FormValues
}

/** Where a form has its record from. */
export interface FormSource {
  state: 'loading' | 'ready' | 'missing' | 'failed'
  /** What is typed into the open form would not be kept: there is no working copy yet. */
  isReadOnly?: boolean
  /** Absent for a new record. The form follows it: a new object changes the fields that nobody has touched. */
  record?: FormValues
  /** Shown in place of the fields until the source is ready, for example a question. */
  instead?: ReactNode
  refetch?: () => unknown
  /** Hears what a save has answered: it need not be loaded again. */
  keep?: (saved: FormValues) => void
  /** Where the record is a working copy that hears of every change at once: the form itself keeps nothing unsaved. */
  copy?: WorkingCopy
}

export interface WorkingCopy {
  isDirty: boolean
  /** Somebody else has changed the record since it was copied: saving would undo that. */
  isOutdated?: boolean
  /** The fields that the user or an effect has just changed; of the custom fields only those. */
  change: (values: FormValues) => void
}

/** Checks the names of the fields and adds the rules of the record. */
export function defineForm<E extends EntityType, const S extends DataShape<E>>(
  definition: FormDefinition<E> & { entity: E; fields: S & Known<E, S> },
): FormDefinition {
  const form = definition as unknown as FormDefinition
  const { record, check } = form
  if (!record) return form
  return {
    ...form,
    ...rulesOnScreen(form.fields, record, form),
    check: (values, opened) => ({ ...check?.(values, opened), ...messages(record, values, opened) }),
  }
}

const messages = ({ checks = {} }: RecordRules, values: FormValues, opened: FormValues) =>
  Object.fromEntries(
    Object.entries(checks).flatMap(([name, check]) =>
      check?.isWrong(values, opened) ? [[name, t(check.message)]] : [],
    ),
  )
