import css from './BackgroundImage.module.css'

interface Props {
  src?: string | null
  /** Tints the picture with the colour of the top bar. "auto" does so if there is a picture. */
  blend?: boolean | 'auto'
  className?: string
}

/** Covers the whole window. Render the content after it, so that it lies above. */
export function BackgroundImage({ src, blend = false, className = '' }: Props) {
  return (
    <div
      // The kit keeps the position of elements with this class when a dialog hides the scroll bar.
      className={`mui-fixed ${css.layer} ${className}`}
      data-blend={(blend === 'auto' ? src : blend) ? '' : undefined}
      style={src ? { backgroundImage: `url(${JSON.stringify(src)})` } : undefined}
    />
  )
}
