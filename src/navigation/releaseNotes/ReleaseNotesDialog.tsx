import { useT } from '../../i18n/texts.ts'
import button from '../../ui/buttons/button.module.css'
import { Dialog, DialogActions } from '../../ui/layers/Dialog.tsx'
import text from '../../ui/look/text.module.css'
import css from './ReleaseNotesDialog.module.css'

interface Props {
  open: boolean
  /** An HTML file that is part of this build. */
  html: string
  version: string
  onClose: () => void
}

export function ReleaseNotesDialog({ open, html, version, onClose }: Props) {
  const t = useT()
  return (
    <Dialog
      open={open}
      onClose={onClose}
      paperClass={css.paper}
      title={
        <>
          {t('RELEASE_NOTES.DIALOG.title')}
          <span className={text.muted}>{t('RELEASE_NOTES.DIALOG.subtitle', { version })}</span>
        </>
      }
    >
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: our own text */}
      <div className={css.notes} lang="de" dangerouslySetInnerHTML={{ __html: html }} />
      <DialogActions>
        <button type="button" className={button.primary} onClick={onClose}>
          {t('ALERTS.CLOSE')}
        </button>
      </DialogActions>
    </Dialog>
  )
}
