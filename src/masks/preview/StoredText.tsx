import { splitAtAddresses } from '../../lib/webAddress.ts'
import { isHtmlText } from '../../ui/richText/emailHtml.ts'
import { SafeHtml } from '../../ui/richText/SafeHtml.tsx'
import css from './preview.module.css'

/** A text as somebody has written it, with formats or without; web addresses in it are links. */
export function StoredText({ value, className = '' }: { value: string; className?: string }) {
  if (isHtmlText(value)) return <SafeHtml html={value} className={`${css.stored} ${className}`} />
  return (
    <p className={`${css.stored} ${className}`}>
      {splitAtAddresses(value).map(({ part, href }, index) =>
        href ? (
          <a key={index} href={href} target="_blank" rel="noopener noreferrer">
            {part}
          </a>
        ) : (
          part
        ),
      )}
    </p>
  )
}
