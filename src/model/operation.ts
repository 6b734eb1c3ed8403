import { type DocumentNode, parse } from 'graphql'
import type { ParamDefinition } from './index.ts'

/** One requested field: a dotted path of server names; `fragment:Kunde` in it selects a member of a union. */
export interface FieldRequest {
  name: string
  /** A dotted path of answer names, aligned with `name` from the right; fragments have none. */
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
  /** The root field with its selection, for callers that write the operation around it themselves. */
  queryInner: string
}

export const buildQuery = (request: QueryRequest) => buildOperation('query', request)
export const buildMutation = (request: QueryRequest) => buildOperation('mutation', request)

function buildOperation(kind: 'query' | 'mutation', { operationName, rootField, fields }: QueryRequest): BuiltQuery {
  const { str, allParams } = renderFields(fields)
  // Who wants to know no more than that it was done.
  const queryInner = `${renderField(rootField)} {${str || '__typename'}}`
  const name = operationName ?? randomName(kind === 'query' ? 'Query' : 'Mutation')
  const queryString = `${kind} ${name}${renderVariables([...allParams, ...(rootField.params ?? [])])} {${queryInner}}`
  // A made-up name never comes again.
  const query = operationName ? documentOf(queryString) : parse(queryString, { noLocation: true })
  return { query, queryString, queryInner }
}

const documents = new Map<string, DocumentNode>()

/** One document for equal texts: the client keeps what it has read by the document, and finds it again only by the same. */
function documentOf(text: string) {
  const document = documents.get(text) ?? parse(text, { noLocation: true })
  documents.set(text, document)
  return document
}

/** The head of a field: alias, name and the variables it takes. */
function renderField({ name, alias, params }: FieldRequest): string {
  const args = params?.length ? `(${params.map((param) => `${param.name}: $${variable(param)}`).join(', ')})` : ''
  return `${alias ? `${alias}: ` : ''}${name}${args}`
}

/** Nests dotted paths into one selection. The parameters of fields only reach the operation's variables. */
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
