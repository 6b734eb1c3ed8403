// Until the rooms below offer them.
import type { CustomFieldInfo } from '../data/customFieldsContext.ts'

const none: CustomFieldInfo[] = []
export const useCustomFields = (_of: { entity: string }) => none
export const useAttachmentsContext = (): { currentUploadingFiles: number; fileListDirty: boolean } | null => null
