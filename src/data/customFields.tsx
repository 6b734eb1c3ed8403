import { type ReactNode, useMemo } from 'react'
import { each } from '../lib/each.ts'
import { invariant } from '../lib/invariant.ts'
import { documentKinds } from '../model/documentKinds.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { type CustomFieldInfo, CustomFieldsContext } from './customFieldsContext.ts'
import type { IndividualFieldType } from './enums.ts'
import type { AnyRecord } from './request.ts'
import { useDataProvider } from './useDataProvider.ts'

/** The tables for which companies can define custom fields, by the kind of record. */
const customFieldTables = {
  'contact:customer': 'K_ANSPRECH_P',
  'contact:supplier': 'L_ANSPRECH_P',
  note: 'NOTIZEN',
  task: 'AUFGABEN',
  callMemo: 'TELEFONATE',
  ticket: 'TICKET',
  customer: 'KUNDEN',
  supplier: 'LIEFERANTEN',
  project: 'PROJEKTE',
  timeTracking: 'ZEITERFASSUNG',
  appointment: 'TERMINE',
  salesOpportunities: 'VERKAUFSCHANCEN',
  ...each(documentKinds, 'ERP'),
  position: 'POSITIONEN',
  article: 'ARTIKEL',
} satisfies Partial<Record<EntityType | `contact:${string}`, string>>

export const mayHaveCustomFields = (entity: EntityType) => entity in customFieldTables

export type CustomFieldOwner = EntityType | 'contact:customer' | 'contact:supplier'

/** The custom fields of an entity; empty until they have loaded. */
export const useCustomFields = ({ entity }: { entity: CustomFieldOwner }) => useLoadedCustomFields(entity).customFields

/**
 * Loads the custom fields of an entity before it shows its children, so that a list knows all its columns from the
 * start.
 */
export function CustomFieldsProvider(props: CustomFieldsProviderProps) {
  const { entity, isAwaited = true, fallback, failure, children } = props
  const { customFields, pending, failed, refetch } = useLoadedCustomFields(entity)
  const value = useMemo(
    () => ({ customFields, missing: pending || failed ? { failed, refetch } : undefined }),
    [customFields, pending, failed, refetch],
  )
  if (pending && isAwaited) return fallback
  if (failed && isAwaited && failure) return failure(() => void refetch())
  return <CustomFieldsContext value={value}>{children}</CustomFieldsContext>
}

interface CustomFieldsProviderProps {
  entity: CustomFieldOwner
  /** False: shows the children immediately and adds the fields later. */
  isAwaited?: boolean
  /** Shown while the fields load. */
  fallback?: ReactNode
  /** Shown when loading fails. Without it, the children are shown without custom fields. */
  failure?: (tryAgain: () => void) => ReactNode
  children: ReactNode
}

function useLoadedCustomFields(entity: CustomFieldOwner) {
  const tableType = (customFieldTables as Partial<Record<CustomFieldOwner, string>>)[entity]
  const { data, ...answer } = useDataProvider({
    operationName: 'GetCustomFields',
    once: true,
    batch: 'definitions',
    entity: 'customFieldDefinition',
    data: { id: null, name: null, fieldType: null, fieldNumber: null },
    vars: { tableType },
    skip: !tableType,
  })
  const customFields = useMemo(
    () =>
      data.flatMap(({ id, name, fieldType, fieldNumber }): CustomFieldInfo[] =>
        usedFieldTypes.includes(fieldType) ? [{ id, fieldType, fieldNumber, ...parseName(String(name ?? '')) }] : [],
      ),
    [data],
  )
  return { customFields, ...answer }
}

/** The types that contain a value and can be a column. */
export const TABLE_CUSTOM_FIELD_TYPES: readonly IndividualFieldType[] = [
  'TEXT',
  'NUMERIC',
  'DATE_TYPE',
  'CHECK',
  'RADIO',
  'COMBO',
]
const usedFieldTypes: readonly IndividualFieldType[] = [...TABLE_CUSTOM_FIELD_TYPES, 'CAPTION', 'ZEILENUMBRUCH']

/** The server appends the options to the label: Priority;;;```High```;;;```Low``` */
function parseName(text: string) {
  const [name = '', ...choices] = text.split(';;;')
  return { name, options: choices.flatMap((choice) => /```(.*?)```/s.exec(choice)?.[1] || []) }
}

/** The value of a custom field as the server sorts by it. */
export function storedCustomValue(row: AnyRecord, { id }: Pick<CustomFieldInfo, 'id'>) {
  const entries = [row.customFieldList ?? []].flat() as { key: number | string; value?: string | null }[]
  return entries.find(({ key }) => String(key) === String(id))?.value ?? undefined
}

export function customFieldValue(
  row: AnyRecord,
  { fieldType, ...field }: Pick<CustomFieldInfo, 'id'> & Partial<CustomFieldInfo>,
): unknown {
  const value = storedCustomValue(row, field)
  return value === undefined ? undefined : readCustomValue(value, fieldType)
}

/**
 * Parses a stored value. Values are JSON, but some clients store texts without quotes, so "1e5" or "12.50" must stay a
 * text.
 */
export function readCustomValue(value: string, fieldType: string | undefined): unknown {
  const parsed = parse(value)
  const isText = fieldType === 'TEXT' || fieldType === 'COMBO' || fieldType === 'RADIO'
  return isText && parsed !== null && typeof parsed !== 'string' ? value : parsed
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export function isFieldDefined(entity: EntityType, field: string) {
  const definition = entityDefinitions[entity]
  invariant(definition, `Could not find definition for entity type ${entity}`)
  return field in definition.fieldDefinitions
}
