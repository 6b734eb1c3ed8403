import { Info, Save } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { useGoOnOverFile } from '../files/useGoOnOverFile.ts'
import { useSave } from '../saving/useSaveForm.ts'
import css from './EntityNeedsSaveHint.module.css'
import { MaskBaseActionButton } from './maskControls.ts'

/** Stands in sections that need a saved record, for as long as the record is new. Saving goes on in the same form. */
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
