import { splitAtAddresses } from '../../lib/webAddress.ts'
import { isHtmlText } from '../../ui/richText/emailHtml.ts'
import { SafeHtml } from '../../ui/richText/SafeHtml.tsx'
import css from './preview.module.css'

/** Shows a stored text, either HTML or plain text, in which web addresses become links. */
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
