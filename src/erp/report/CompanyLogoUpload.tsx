import { Upload } from 'lucide-react'
import { useCompanyLogo } from '../../core/companyLogo.tsx'
import { notify } from '../../core/notify.ts'
import { uploadProblem } from '../../core/uploadProblem.ts'
import { useT } from '../../i18n/texts.ts'
import { readFileAsDataUrl } from '../../lib/files.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import { printablePicture } from './pdf/pictures.ts'
import css from './report.module.css'

/** The company's logo on all printed documents. A click replaces it. */
export function CompanyLogoUpload({ disabled }: { disabled?: boolean }) {
  const t = useT()
  const logo = useCompanyLogo()
  if (!logo) return null
  const { logoURL, uploadingLogo, uploadCompanyPictureSimpleModeFile: upload } = logo
  const send = async (file: File) => {
    try {
      await printablePicture(await readFileAsDataUrl(file), 1)
    } catch {
      // An unreadable file would remove the logo from all documents of the company.
      return notify({ text: t('SIMPLE_REPORT.LOGO_UNREADABLE', { name: file.name }), variant: 'error' })
    }
    return upload(file).catch((error: Error) =>
      notify({ text: uploadProblem(error, file.name), variant: 'error', error }),
    )
  }
  const choose = () =>
    chooseFiles(([file]) => void (file && send(file)), {
      multiple: false,
      accept: ['.png', '.jpg', '.jpeg', '.svg', '.webp'],
    })
  return (
    <div className={css.logo}>
      {uploadingLogo && <LoadingLine label={t('SIMPLE_REPORT.UPLOAD_COMPANY_LOGO')} />}
      {logoURL ? (
        <button
          type="button"
          title={disabled ? undefined : t('SIMPLE_REPORT.UPLOAD_COMPANY_LOGO')}
          disabled={disabled}
          onClick={choose}
        >
          <img src={logoURL} alt="Company Logo" />
        </button>
      ) : (
        !disabled && (
          <BaseActionButton
            icon={<Upload size={20} strokeWidth={1.75} aria-hidden />}
            title={t('SIMPLE_REPORT.UPLOAD_COMPANY_LOGO')}
            onClick={choose}
          />
        )
      )}
    </div>
  )
}
