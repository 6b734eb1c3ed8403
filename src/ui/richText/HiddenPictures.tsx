import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import css from './HiddenPictures.module.css'

interface Props {
  className?: string
  tabIndex?: number
  onShow: () => void
}

/** Says above a text that it contains pictures from the web, and offers to load them. */
export function HiddenPictures({ className = '', tabIndex, onShow }: Props) {
  const t = useT()
  return (
    <p className={`${css.pictures} ${className}`}>
      {t('EMAIL.PICTURES_HIDDEN')}
      <BaseActionButton
        title={t('EMAIL.SHOW_PICTURES')}
        tabIndex={tabIndex}
        onClick={(event) => {
          // The text below can open an editor on a click.
          event.stopPropagation()
          onShow()
        }}
      />
    </p>
  )
}
