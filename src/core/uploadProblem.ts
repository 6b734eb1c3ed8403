import { t } from '../i18n/texts.ts'
import { HttpError } from './http.ts'

/** The message for a failed upload. Servers limit the size of files, and then a retry fails again. */
export const uploadProblem = (
  error: unknown,
  name: string,
  otherwise: string = t('ATTACHMENTS.UPLOAD_FAILED', { name }),
) => (error instanceof HttpError && error.status === 413 ? t('ATTACHMENTS.UPLOAD_TOO_LARGE', { name }) : otherwise)
