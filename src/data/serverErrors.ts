import type { EntityType } from '../model/index.ts'
import { findFieldNameByAlias } from './fieldPaths.ts'

const ServerErrorCode = {
  ALREADY_EXIST: 'BzObject_NumberAlreadyExist',
  POSITION_IS_SET_AS_COMPLETED: 'TimeTracking_SelectedPositionIsSetAsCompleted',
  FILE_NOT_FOUND: 'FILE_NOT_FOUND',
  NOT_FOUND: 'NOT_FOUND',
  TIME_TRACKING_EDIT_NOT_ALLOWED: 'TimeTracking_EditNotAllowed',
  USER_RIGHTS: 'USER_RIGHTS',
} as const

/** Expected errors. The screen that sent the request shows them beside the field. */
const CALLER_HANDLED_ERROR_CODES: readonly string[] = [
  ServerErrorCode.ALREADY_EXIST,
  ServerErrorCode.POSITION_IS_SET_AS_COMPLETED,
  ServerErrorCode.FILE_NOT_FOUND,
]

/** Codes with their own text ERROR.<code>, which is more precise than the general one. */
const TRANSLATED_ERROR_CODES: readonly string[] = [
  ServerErrorCode.NOT_FOUND,
  ServerErrorCode.USER_RIGHTS,
  ServerErrorCode.TIME_TRACKING_EDIT_NOT_ALLOWED,
]

/** The parts of a GraphQL error that are used. */
interface GraphQLServerError {
  message: string
  extensions?: { code?: unknown; data?: unknown }
}

export interface ParsedServerError {
  message: string
  code?: string
  /** The client's name of the field that the server has refused. */
  property?: string
}

const codeOf = (error: GraphQLServerError) =>
  typeof error.extensions?.code === 'string' ? error.extensions.code : undefined

const serverFieldOf = (error: GraphQLServerError) => {
  const data = error.extensions?.data as { info?: { Property?: unknown } | null } | null | undefined
  return typeof data?.info?.Property === 'string' ? data.info.Property : undefined
}

export const ServerErrors = {
  /** Whether only the screen that sent the request shows this error. */
  isLeftToCaller: ({ code = '' }: Pick<ParsedServerError, 'code'>) => CALLER_HANDLED_ERROR_CODES.includes(code),

  hasTranslation: (error: GraphQLServerError) => TRANSLATED_ERROR_CODES.includes(codeOf(error) ?? ''),

  /** Checks all errors of a response: one unexpected error makes all of them visible. */
  shouldShowError: (errors: readonly GraphQLServerError[]) =>
    errors.some((error) => !ServerErrors.isLeftToCaller({ code: codeOf(error) })),

  parseErrors: (errors: readonly GraphQLServerError[], entity?: EntityType): ParsedServerError[] =>
    errors.map((error) => {
      const serverField = serverFieldOf(error)
      return {
        message: error.message,
        code: codeOf(error),
        property: entity && serverField ? findFieldNameByAlias(serverField, entity) : undefined,
      }
    }),
}
