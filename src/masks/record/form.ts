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
import type { ObjectType } from '../../model/server/objectTypeNames.ts'
import type { MaskConfig, MaskRights } from '../mask.tsx'
import type { FieldRules } from './fieldEffects.ts'
import { checksOf, type RecordRules, rulesOnScreen } from './record.ts'
import type { MaskTemplatePrefill, TakenOver } from './template.ts'
import { type FormValues, normalizeMaskValues, type ValuesOf } from './values.ts'

/** The value of a default that is still loading. The new record is not saved before it has arrived. */
export const COMING = Symbol('coming')

/**
 * What is particular to one form. `DefinedMask` does the rest: it loads, presets, locks, validates, guards unsaved
 * changes, sends only what changed, and closes. Members that begin with "use" are hooks, called in every render.
 */
export interface FormDefinition<E extends EntityType = EntityType> extends FieldRules<E> {
  entity: E
  /** The rules that apply on all screens. `idLinks`, `effects` and `check` add rules for this form only. */
  record?: RecordRules<E>
  /**
   * The fields to load. The answer to a save contains them, too. Custom fields are added automatically. `fieldsOf` only
   * allows these fields.
   */
  fields: DataShape<E>
  /** Further variables of the request that loads the record. */
  vars?: AnyRequest['vars']
  /** The tabs. Standard tabs are listed by name; the tab of the custom fields is added automatically. */
  tabs: (FormTab<E> | StandardTab)[]
  /** A narrow form with few fields. It has no fullscreen button. */
  isSmall?: boolean
  /** The tab that is open at first, if it is not the first one. */
  firstTab?: string
  /** The text field that has the focus in a new form, because users type at once. Without it, a field focuses itself. */
  startsIn?: keyof ValuesOf<E> & string
  /** The title; by default the name of the entity. */
  title?: (record: ValuesOf<E>, mask: MaskConfig) => string
  /** The second line of the header; by default the record's name. */
  subTitle?: (record: ValuesOf<E>) => string
  /** The record's name in the title of the browser tab; by default the subtitle. */
  pageTitle?: (record: ValuesOf<E>) => string | null | undefined
  /** Further buttons in the header. The save button is passed as children, so that the form can position it. */
  Actions?: ComponentType<{ children: ReactNode }>
  /** Replaces the menu that deletes the record. */
  Menu?: ComponentType
  /** Shown below the title, for important information about the record. */
  Notice?: ComponentType

  /** Converts the stored record before it is shown. */
  read?: (record: FormValues) => FormValues
  /**
   * The default values of a new record. Values of the original record and of the opening screen override them. Defaults
   * that arrive late only fill fields that the user has not changed. Use `COMING` for required ones.
   */
  useDefaults?: (mask: MaskConfig) => ValuesOf<E>
  /**
   * Converts the values that a new record takes over from its original, a record of `entity`, if its fields have other
   * names than those of `TakenOver`. False takes over nothing, because the opening screen sets all values.
   */
  takeOver?: false | ((from: TakenOver, entity: EntityType) => ValuesOf<E>)
  /** Converts the values that the opening screen sets. */
  presets?: (given: FormValues) => FormValues
  /** Completes the initial values. `given` contains those of the opening screen. */
  complete?: (values: ValuesOf<E>, given: FormValues) => ValuesOf<E>
  /**
   * Groups of fields that belong together although no effect connects them. If the user has changed one, a newer version
   * of the record replaces none of them.
   */
  inseparable?: readonly (readonly string[])[]

  /** Conditions for loading the record, in addition to its id. */
  filter?: (mask: MaskConfig) => FormValues[]
  /** The type for locking and deleting the record, if the entity has several. */
  objectType?: (mask: MaskConfig) => ObjectType
  /** The owner of the custom fields, if the entity has several kinds. */
  customFieldsOf?: (mask: MaskConfig) => CustomFieldOwner
  /** The reason why the record cannot be changed, regardless of the user's rights. */
  useLockReason?: () => string | undefined
  /** The user's rights; by default the permission rules of the entity. */
  useRights?: (mask: MaskConfig, record: FormValues | undefined) => MaskRights

  /** Changes the server's schema if it is stricter than the server's operations. */
  relaxed?: (schema: EntityJsonSchema) => EntityJsonSchema
  /** Checks in addition to the server's schema. Returns messages by field. `opened` contains the initial values. */
  check?: (values: ValuesOf<E>, opened: ValuesOf<E>) => { [field in keyof ValuesOf<E>]?: string | false }
  /** Asks the user before a new record is sent. False cancels the save. */
  useConfirmCreate?: (mask: MaskConfig) => (values: ValuesOf<E>) => Promise<boolean>
  /**
   * Changes the input that is sent: all values of a new record, or the id and the changed fields of an existing one.
   */
  input?: (input: ValuesOf<E>, change: FormChange<E>) => FormValues
  /** Completes the saved record if the server leaves out values that it sends when the record is loaded. */
  answer?: (saved: FormValues, change: FormChange<E>) => FormValues
  /**
   * The field that contains the record's files. Each is loaded with the fields of `attachment`. The tab is listed by
   * name.
   */
  attachments?: keyof ValuesOf<E> & string
  /** Converts new files that are the record itself instead of attachments. Only for new records. */
  uploads?: (files: readonly TemporaryFileUpload[], change: FormChange<E>) => Relations
  /** The maximum total size in bytes. */
  maxAttachmentTotalSize?: number
  /** The maximum number of files. */
  maxFiles?: number
  /** Stored files cannot be renamed. */
  keepsFileNames?: boolean
  /** Whether files can be dropped on the form; by default whenever the record can be changed. */
  takesFiles?: (record: ValuesOf<E>) => boolean
  /** The lists that are sent in addition to the fields. `listChanges` finds the changes of a list. */
  relations?: (change: FormChange<E>) => Relations
  /** The field that shows an error of the server, if the server names none or another one. */
  fieldOfError?: (error: ParsedServerError) => (keyof ValuesOf<E> & string) | undefined

  /** Replaces loading the record by its id, for records that are created or stored elsewhere. */
  useSource?: (mask: MaskConfig, form: FormDefinition, created: NewRecord) => FormSource
  /** Replaces the standard save. */
  useSave?: (mask: MaskConfig, form: FormDefinition) => (change: FormChange<E>) => Promise<FormSaveResult>

  /** Wraps the tabs inside the form: contexts for its sections, and effects that run on every tab. */
  Frame?: ComponentType<{ children: ReactNode }>
}

/** The tabs that are the same in all forms. */
export type StandardTab = 'attachments' | 'history'

export interface FormTab<E extends EntityType = EntityType> {
  value: string
  label: TextKey
  /** Without content the tab is shown but disabled. */
  content?: ComponentType
  /** Hidden on small screens. */
  needsRoom?: boolean
  /** Disabled until the record is saved. */
  needsRecord?: boolean
  isShown?: (values: ValuesOf<E>) => boolean
}

export interface FormChange<E extends EntityType = EntityType> {
  mask: MaskConfig
  values: ValuesOf<E>
  /** The stored values; empty for a new record. */
  stored: ValuesOf<E>
}

export type FormSaveResult = SaveResult & {
  /** There are further changes that were not part of the save, so the form stays open. */
  goesOn?: boolean
  /** If some of several new records were refused: the values with which the next attempt saves only these. */
  left?: FormValues
  /**
   * Set if the answer was lost and a repeated save could store something twice. Resolves to the stored record, to
   * 'missing', or to 'unknown' if it must not be created again.
   */
  find?: () => Promise<FormValues | 'missing' | 'unknown'>
}

export interface NewRecord {
  /** The initial values, including the ids of all records. Values that have to be loaded are added later. */
  values: FormValues
  /** The original record. */
  origin: MaskTemplatePrefill
  /** Some values are still loading. */
  isComing: boolean
}

/** The source of a form's record. */
export interface FormSource {
  state: 'loading' | 'ready' | 'missing' | 'failed'
  /** The form is read-only, because there is no draft yet that would store the changes. */
  isReadOnly?: boolean
  /** Undefined for a new record. When it changes, the form updates the fields that the user has not changed. */
  record?: FormValues
  /** Replaces the fields until the source is ready, for example with a question. */
  instead?: ReactNode
  refetch?: () => unknown
  /** Called with the answer to a save, so that the record need not be loaded again. */
  keep?: (saved: FormValues) => void
  /**
   * Set if the server keeps a draft of the record, which receives every change immediately. The form itself then has no
   * unsaved changes.
   */
  draft?: FormDraft
}

export interface FormDraft {
  isDirty: boolean
  /** A colleague has changed the record since the draft was created. Saving would undo that. */
  isOutdated?: boolean
  /** Whether the warning about that has just appeared. */
  isUnnoticed?: () => boolean
  /** Checks whether the draft is outdated. Rejects if the server does not answer. */
  look: () => Promise<boolean>
  /**
   * Called with the fields that the user or an effect has changed. Of the custom fields it only contains the changed
   * ones.
   */
  change: (values: FormValues) => void
}

/** Creates a form definition. Checks the names of the fields and adds the rules of the record. */
export const defineForm = <E extends EntityType, const S extends DataShape<E>>(
  definition: FormDefinition<E> & { entity: E; fields: S & Known<E, S> },
) => withRecordRules(definition as unknown as FormDefinition)

/** Adds the rules of the record, for definitions that several entities share. */
export function withRecordRules(form: FormDefinition): FormDefinition {
  const { record = { entity: form.entity }, check } = form
  return {
    ...form,
    ...rulesOnScreen(form.fields, record, form),
    check: (values, opened) => ({ ...check?.(values, opened), ...messages(record, values, opened) }),
  }
}

/** Converts a stored record for a form. */
export const readRecord = ({ read }: FormDefinition, record: FormValues) =>
  normalizeMaskValues(read?.(record) ?? record)

const messages = (record: RecordRules, values: FormValues, opened: FormValues) =>
  Object.fromEntries(
    Object.entries(checksOf(record)).flatMap(([name, check]) =>
      check?.isWrong(values, opened) ? [[name, t(check.message)]] : [],
    ),
  )
