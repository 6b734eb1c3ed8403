import { Info, Save } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { useGoOnOverFile } from '../files/useGoOnOverFile.ts'
import { useSave } from '../saving/useSaveForm.ts'
import css from './EntityNeedsSaveHint.module.css'
import { MaskBaseActionButton } from './maskControls.ts'

/**
 * Replaces sections that need a saved record while the record is new. Its button saves the record and keeps the form
 * open.
 */
export function EntityNeedsSaveHint() {
  const t = useT()
  const save = useSave()
  const leave = useGoOnOverFile()
  return (
    <div className={css.hint}>
      <Info size={20} strokeWidth={1.75} aria-hidden />
      <span>{t('COMMON.ENTITY_NEEDS_UPDATE')}.</span>
      <MaskBaseActionButton
        icon={<Save size={20} strokeWidth={1.75} aria-hidden />}
        title={t('COMMON.SAVE_NOW')}
        onClick={() => void save({ stay: !leave, leave })}
      />
    </div>
  )
}
