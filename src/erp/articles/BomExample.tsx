import { ChevronDown, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import css from './BomDialog.module.css'
import type { BomStyle } from './bom.ts'

const whole = { number: '1', name: 'Desktop PC', price: '2.000,00 €' }
const parts = [
  { number: '1.1', name: 'Mainboard', price: '350,00 €' },
  { number: '1.2', name: 'Grafikkarte', price: '1.500,00 €' },
  { number: '1.3', name: 'RAM', price: '150,00 €' },
]

/** What each style shows: the bill of materials as a title or with a price, its parts in the text or as rows. */
const looks: Record<BomStyle, { whole?: 'title' | 'priced'; namesParts?: true; parts?: 'rows' | 'foldable' }> = {
  BOM_STYLE_1: { whole: 'title', parts: 'rows' },
  BOM_STYLE_2: { parts: 'rows' },
  BOM_STYLE_3: { whole: 'priced' },
  BOM_STYLE_4: { whole: 'priced', namesParts: true },
  BOM_STYLE_5: { whole: 'priced', namesParts: true, parts: 'foldable' },
  BOM_STYLE_6: { whole: 'priced', parts: 'foldable' },
}

/** An excerpt of a document that contains a bill of materials. */
export function BomExample({ style }: { style: BomStyle }) {
  const t = useT()
  const [isOpen, setOpen] = useState(true)
  const look = looks[style]
  const isFoldable = look.parts === 'foldable'
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <div className={css.example} data-test-id="bom-example">
      {look.whole && (
        <div className={css.row} data-title={look.whole === 'title' || undefined}>
          <span>
            {isFoldable && (
              <button
                type="button"
                className={css.fold}
                aria-expanded={isOpen}
                aria-label={t('COMMON.ERP.POSITION')}
                onClick={() => setOpen(!isOpen)}
              >
                <Chevron size={16} aria-hidden />
              </button>
            )}
            {whole.number}
          </span>
          <div>
            {whole.name}
            {look.namesParts && (
              <ul>
                {parts.map(({ name }) => (
                  <li key={name}>{name}</li>
                ))}
              </ul>
            )}
          </div>
          {look.whole === 'priced' && <span>{whole.price}</span>}
        </div>
      )}
      {(look.parts === 'rows' || (isFoldable && isOpen)) &&
        parts.map(({ number, name, price }) => (
          <div key={number} className={css.row}>
            <span data-branch={isFoldable || undefined}>{isFoldable ? '' : number}</span>
            <div>{name}</div>
            <span>{price}</span>
          </div>
        ))}
    </div>
  )
}
