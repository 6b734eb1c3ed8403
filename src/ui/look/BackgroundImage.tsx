import css from './BackgroundImage.module.css'

interface Props {
  src?: string | null
  /** Tints the picture with the colour of the top bar; "auto" does so whenever there is one. */
  blend?: boolean | 'auto'
  className?: string
}

/** Covers the whole window; its owner's content comes after it and lies above. */
export function BackgroundImage({ src, blend = false, className = '' }: Props) {
  return (
    <div
      // The kit widens elements of this class with the page while a dialog keeps it from scrolling.
      className={`mui-fixed ${css.layer} ${className}`}
      data-blend={(blend === 'auto' ? src : blend) ? '' : undefined}
      style={src ? { backgroundImage: `url(${JSON.stringify(src)})` } : undefined}
    />
  )
}
