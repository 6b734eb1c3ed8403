// Until the rooms below offer them.
import type { Resolver } from 'react-hook-form'
import type { CustomFieldInfo } from '../data/customFieldsContext.ts'

const none: CustomFieldInfo[] = []
export const useCustomFields = (_of: { entity: string }) => none
export const useEntityJsonSchema = (_entity: string): object | undefined => undefined
const passes: Resolver = (values) => ({ values, errors: {} })
export const useJsonSchemaResolver = (_schema: object | undefined) => passes
export const useAttachmentsContext = (): { currentUploadingFiles: number; fileListDirty: boolean } | null => null
