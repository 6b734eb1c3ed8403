import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import css from './HiddenPictures.module.css'

/** Says above a text that it contains pictures from the web, and offers to load them. */
export function HiddenPictures({ className = '', onShow }: { className?: string; onShow: () => void }) {
  const t = useT()
  return (
    <p className={`${css.pictures} ${className}`}>
      {t('EMAIL.PICTURES_HIDDEN')}
      <BaseActionButton
        title={t('EMAIL.SHOW_PICTURES')}
        onClick={(event) => {
          // The text below can open an editor on a click.
          event.stopPropagation()
          onShow()
        }}
      />
    </p>
  )
}
