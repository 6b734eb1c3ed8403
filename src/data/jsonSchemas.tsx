import { createContext, type ReactNode, useEffect, useMemo, useState } from 'react'
import type { JsonSchemaDocument } from '../core/database.ts'
import { useTenantDocuments } from '../core/tenantCollections.ts'
import { useRequired } from '../lib/useRequired.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { EntityByObjectType } from '../model/objectTypes.ts'

/** The server's validation rules of a record, with the client's field names. */
export interface EntityJsonSchema {
  required: string[]
  properties: Record<string, { type: string | string[]; format?: string; [rule: string]: unknown }>
  [rule: string]: unknown
}

type Documents = Partial<Record<EntityType, JsonSchemaDocument>>
const DocumentsContext = createContext<Documents | 'coming' | undefined>(undefined)

/** How long forms wait for the first schemas, in ms. Servers without schemas must not lock them. */
const PATIENCE = 5000

/** Provides the replicated schemas of the active tenant. Each is parsed when a form first needs it. */
export function EntityJsonSchemasProvider({ children }: { children: ReactNode }) {
  const stored = useTenantDocuments('jsonschema')
  const [isOverdue, setOverdue] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setOverdue(true), PATIENCE)
    return () => clearTimeout(timer)
  }, [])
  const isComing = !stored.length && !isOverdue
  const documents = useMemo(
    () =>
      isComing ? 'coming' : Object.fromEntries(stored.map((document) => [entityOf(document.objectType), document])),
    [stored, isComing],
  )
  return <DocumentsContext value={documents}>{children}</DocumentsContext>
}

/**
 * The schema of an entity; null when there is no valid one, and undefined until the first schemas have arrived. The
 * object only changes when the server changes the schema.
 */
export function useEntityJsonSchema(entity: EntityType): EntityJsonSchema | null | undefined {
  const documents = useRequired(
    DocumentsContext,
    'useEntityJsonSchema must be used inside <EntityJsonSchemasProvider />',
  )
  const isComing = documents === 'coming'
  const { objectType, jsonSchema } = (!isComing && documents[entity]) || {}
  const schema = useMemo(
    () => (objectType && jsonSchema ? readSchema(entity, objectType, jsonSchema) : null),
    [entity, objectType, jsonSchema],
  )
  return isComing ? undefined : schema
}

const CONTACT_TYPES = ['KUNDENANSPRECHPARTNER', 'LIEFERANTENANSPRECHPARTNER']
const entityOf = (objectType: string): EntityType | undefined =>
  CONTACT_TYPES.includes(objectType)
    ? 'contact'
    : (EntityByObjectType as Partial<Record<string, EntityType>>)[objectType]

/** Fields that forms neither show nor set. Their stored values may violate the schema. */
const UNCHECKED: Partial<Record<EntityType, string[]>> = {
  contact: ['kundencode', 'lieferantencode'],
  customer: ['steuer'],
  supplier: ['steuer'],
}

function readSchema(entity: EntityType, objectType: string, text: string): EntityJsonSchema | null {
  try {
    const schema = JSON.parse(text)
    for (const name of Object.keys(schema.properties))
      if (UNCHECKED[entity]?.includes(name.toLowerCase())) delete schema.properties[name]
    return translateJsonSchema(entity, schema)
  } catch (error) {
    console.warn(`Errors occured while trying to translate json schemas.\n\n${objectType}: ${(error as Error).message}`)
    return null
  }
}

const PROPERTY_TYPES = ['integer', 'number', 'string', 'boolean', 'array', 'null', 'object']

/** Translates the names of the top level only. Nested names stay in the server's spelling. */
export function translateJsonSchema(entity: EntityType, schema: EntityJsonSchema): EntityJsonSchema {
  const names = new Map(
    Object.entries(entityDefinitions[entity].fieldDefinitions).map(([name, { alias }]) => [alias.toLowerCase(), name]),
  )
  const translate = (name: string) => names.get(name.toLowerCase()) ?? name
  for (const [name, { type }] of Object.entries(schema.properties)) {
    const [wrong] = [type]
      .flat()
      .filter((one) => !PROPERTY_TYPES.includes(one))
      .map(String)
    if (wrong && name !== '_customFields') throw new Error(`Unsupported property type "${wrong}"`)
  }
  return {
    ...schema,
    required: schema.required.map(translate),
    properties: Object.fromEntries(Object.entries(schema.properties).map(([name, rules]) => [translate(name), rules])),
  }
}
