import { type DocumentNode, parse } from 'graphql'
import type { ParamDefinition } from './index.ts'

/** A requested field: a dotted path of server names. `fragment:Kunde` in it selects one kind of a union. */
export interface FieldRequest {
  name: string
  /** A dotted path of names in the response, aligned with the end of `name`. Fragments take no segment. */
  alias?: string
  params?: ParamDefinition[]
}

export interface QueryRequest {
  operationName?: string
  rootField: FieldRequest
  fields: FieldRequest[]
}

export interface BuiltQuery {
  query: DocumentNode
  queryString: string
  /** The root field with its selection, for callers that build the operation themselves. */
  queryInner: string
}

export const buildQuery = (request: QueryRequest) => buildOperation('query', request)
export const buildMutation = (request: QueryRequest) => buildOperation('mutation', request)

function buildOperation(kind: 'query' | 'mutation', { operationName, rootField, fields }: QueryRequest): BuiltQuery {
  const { str, allParams } = renderFields(fields)
  // A selection must not be empty.
  const queryInner = `${renderField(rootField)} {${str || '__typename'}}`
  const name = operationName ?? randomName(kind === 'query' ? 'Query' : 'Mutation')
  const queryString = `${kind} ${name}${renderVariables([...allParams, ...(rootField.params ?? [])])} {${queryInner}}`
  // Random names never repeat, so caching them would only fill the memory.
  const query = operationName ? documentOf(queryString) : parse(queryString, { noLocation: true })
  return { query, queryString, queryInner }
}

const documents = new Map<string, DocumentNode>()

/** Returns the same document for the same text, because the Apollo client caches results by document. */
function documentOf(text: string) {
  const document = documents.get(text) ?? parse(text, { noLocation: true })
  documents.set(text, document)
  return document
}

/** Renders a field without its selection: alias, name and variables. */
function renderField({ name, alias, params }: FieldRequest): string {
  const args = params?.length ? `(${params.map((param) => `${param.name}: $${variable(param)}`).join(', ')})` : ''
  return `${alias ? `${alias}: ` : ''}${name}${args}`
}

/** Merges dotted paths into one selection. Parameters of fields are only declared as variables of the operation. */
export function renderFields(requests: FieldRequest[]): { str: string; allParams: ParamDefinition[] } {
  const tree: Tree = new Map()
  for (const { name, alias } of requests) {
    const path = name.split('.')
    const aliases = alignAliases(path, alias)
    let level = tree
    path.forEach((segment, index) => {
      let node = level.get(segment)
      if (!node) {
        node = { name: segment.replace(/^fragment:/, '... on '), children: new Map() }
        level.set(segment, node)
      }
      node.alias = aliases[index]
      level = node.children
    })
  }
  return { str: renderTree(tree), allParams: requests.flatMap(({ params }) => params ?? []) }
}

const randomName = (prefix: string) =>
  prefix + Array.from(crypto.getRandomValues(new Uint8Array(32)), (byte) => letters[byte % letters.length]).join('')

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

type Tree = Map<string, { name: string; alias?: string; children: Tree }>

const renderTree = (tree: Tree): string =>
  Array.from(
    tree.values(),
    (node) => `${renderField(node)}${node.children.size ? ` {\n${renderTree(node.children)}}` : ''}\n`,
  ).join('')

function alignAliases(path: string[], alias: string | undefined): (string | undefined)[] {
  if (alias === undefined) return []
  const aliases = alias.split('.')
  const isFragment = (segment: string) => segment.startsWith('fragment:')
  let next = aliases.length - path.filter((segment) => !isFragment(segment)).length
  if (next > 0) throw new Error(`The alias ${alias} has more names than the path ${path.join('.')}.`)
  return path.map((segment) => (isFragment(segment) ? undefined : aliases[next++]))
}

const variable = ({ name, alias }: ParamDefinition) => alias ?? name
const renderVariables = (params: ParamDefinition[]) =>
  params.length ? `(${params.map((param) => `$${variable(param)}: ${param.type}`).join(', ')})` : ''
