import { renderHook, waitFor } from '@testing-library/react'
import type { FieldValues } from 'react-hook-form'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import type { JsonSchemaDocument } from '../core/database.ts'
import { setLanguage, t } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import {
  type EntityJsonSchema,
  EntityJsonSchemasProvider,
  translateJsonSchema,
  useEntityJsonSchema,
} from './jsonSchemas.tsx'
import { useJsonSchemaResolver } from './jsonSchemaValidation.ts'
import { startTestSession, type TestSession } from './testSession.tsx'

const text = { type: ['string', 'null'] }
const customer = (more: object = {}) => ({
  $schema: 'http://json-schema.org/draft-04/schema#',
  required: ['Name'],
  properties: {
    Name: { type: 'string', maxLength: 5 },
    ORT: text,
    Kreditlimit: { type: ['number', 'null'], minimum: 0, exclusiveMinimum: true },
    InsertTime: { type: ['string', 'null'], format: 'date-time' },
    Erfunden: text,
  },
  ...more,
})

describe('the schema of an entity', () => {
  let session: TestSession
  beforeAll(async () => {
    session = await startTestSession({ customers: 1 })
  })
  afterAll(() => session.stop())

  const store = (objectType: string, schema: unknown) => {
    const document = { objectType, jsonSchema: typeof schema === 'string' ? schema : JSON.stringify(schema) }
    return session.db.tenantCollection(1, 'jsonschema').upsert([document as JsonSchemaDocument])
  }
  const read = async (entity: EntityType, objectType: string, schema: unknown) => {
    await store(objectType, schema)
    const Session = session.wrapper
    const { result } = renderHook(() => useEntityJsonSchema(entity), {
      wrapper: ({ children }) => (
        <Session>
          <EntityJsonSchemasProvider>{children}</EntityJsonSchemasProvider>
        </Session>
      ),
    })
    await waitFor(() => expect(result.current).toBeDefined())
    return result
  }

  it("uses the client's field names and follows changes on the server", async () => {
    const result = await read('customer', 'KUNDE', customer())
    await waitFor(() => expect(result.current?.required).toEqual(['name']))
    expect(Object.keys(result.current!.properties)).toEqual(['name', 'city', 'creditLimit', 'insertTime', 'Erfunden'])
    await store('KUNDE', customer({ required: [] }))
    await waitFor(() => expect(result.current?.required).toEqual([]))
  })

  it.each([
    ['contact', 'LIEFERANTENANSPRECHPARTNER'],
    ['customer', 'KUNDE'],
    ['supplier', 'LIEFERANT'],
  ] as const)('skips the fields that the form of a %s does not set', async (entity, objectType) => {
    const unchecked = entity === 'contact' ? { KundenCode: text, LieferantenCode: text } : { Steuer: text }
    const result = await read(entity, objectType, { required: [], properties: { Name: text, ...unchecked } })
    await waitFor(() => expect(Object.keys(result.current?.properties ?? {})).toEqual(['name']))
  })

  it.each([
    ['{', 'JSON'],
    [{ required: [], properties: { Name: { type: 'date' } } }, 'Unsupported property type "date"'],
    [{ required: [], properties: { Name: {} } }, 'Unsupported property type "undefined"'],
    [{ properties: {} }, 'TICKET'],
  ])('is ignored when it is invalid: %j', async (schema, reason) => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    const result = await read('ticket', 'TICKET', schema)
    await waitFor(() => expect(warn).toHaveBeenCalledWith(expect.stringContaining(reason)))
    expect(result.current).toBeNull()
  })
})

describe('a form', () => {
  const schema = translateJsonSchema('customer', customer() as unknown as EntityJsonSchema)
  const check = async (values: FieldValues, ...more: [] | [Parameters<typeof useJsonSchemaResolver>[1]]) => {
    const { result } = renderHook(() => useJsonSchemaResolver(schema, ...more))
    return result.current(values, undefined, { fields: {}, shouldUseNativeValidation: false })
  }

  it('gets its values back when they are valid, with null for an emptied date', async () => {
    const values = { name: 'A', insertTime: '', creditLimit: Number.NaN }
    expect(await check(values)).toEqual({ values: { ...values, insertTime: null }, errors: {} })
  })

  it('is checked even if a part of a value is undefined', async () => {
    const address = { type: ['object', 'null'], properties: { city: text } }
    const schema = { required: [], properties: { name: { type: 'string', maxLength: 5 }, address } }
    const { result } = renderHook(() => useJsonSchemaResolver(schema))
    const values = { name: 'Musterwerk', address: { city: undefined } }
    const { errors } = await result.current(values, undefined, { fields: {}, shouldUseNativeValidation: false })
    expect(Object.keys(errors)).toEqual(['name'])
  })

  it.each([
    ['de', 'Darf nicht länger als 5 Zeichen sein', 'Muss > 0 sein'],
    ['en', 'Must NOT be longer than 5 characters', 'Must be > 0'],
  ] as const)('gets its messages in %s', async (language, tooLong, tooSmall) => {
    await setLanguage(language)
    expect(await check({ city: 'Trier' })).toEqual({
      values: {},
      errors: { name: { type: 'required', message: t('ERROR.FIELD_REQUIRED') } },
    })
    const wrongAddress = { address: { type: 'own', message: 'x' } }
    expect(await check({ name: 'Musterwerk', creditLimit: 0 }, () => wrongAddress)).toEqual({
      values: {},
      errors: {
        name: { type: 'maxLength', message: tooLong },
        creditLimit: { type: 'minimum', message: tooSmall },
        ...wrongAddress,
      },
    })
    await setLanguage('de')
  })
})
