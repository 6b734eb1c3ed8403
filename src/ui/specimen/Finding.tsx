import { useState } from 'react'
import { LayoutSwitch, type TableLayout } from '../buttons/LayoutSwitch.tsx'
import { SearchBar } from '../fields/SearchBar.tsx'
import { HighlightedMatch } from '../lists/HighlightedMatch.tsx'
import { SearchListItem } from '../lists/SearchListItem.tsx'
import { getSearchMatch } from '../lists/searchMatch.ts'
import { TreeView } from '../lists/TreeView.tsx'
import { Avatar } from '../look/Avatar.tsx'
import { ResizableArea } from '../look/ResizableArea.tsx'
import { SadFaceAnimation } from '../waiting/SadFaceAnimation.tsx'
import { SendingAnimation } from '../waiting/SendingAnimation.tsx'
import css from './Specimen.module.css'

const companies = ['Bößenecker Antriebstechnik', 'Bäckerei Antritt', 'Grundstücksgesellschaft Am Alten Antonsplatz mbH']
const categories = [
  {
    id: 'trade',
    label: 'Handel',
    children: [
      { id: 'retail', label: 'Einzelhandel' },
      { id: 'wholesale', label: 'Großhandel und Vermittlung von Maschinen und Anlagen aller Art' },
    ],
  },
  { id: 'industry', label: 'Industrie' },
]

export function Finding() {
  const [query, setQuery] = useState('ant')
  const [layout, setLayout] = useState<TableLayout>('table')
  const [selected, setSelected] = useState<string[] | string>(['retail'])
  const [width, setWidth] = useState(240)
  return (
    <div className={css.sheet}>
      <SearchBar inputValue={query} onChange={(event) => setQuery(event.target.value)} placeholder="Suchen" />
      {companies.map((name, index) => (
        <SearchListItem
          key={name}
          title={<HighlightedMatch result={getSearchMatch(name, query)} />}
          number={10482 * index}
          website="musterwerk.example"
        />
      ))}
      <div className={css.row} style={{ padding: '1rem' }}>
        <LayoutSwitch layout={layout} handleClick={setLayout} />
        <Avatar shortName="ab" bgColor="var(--userShade1)" fontColor="var(--ink)" size="m" />
        <Avatar shortName="mm" bgColor="var(--userShade2)" fontColor="var(--ink-inverse)" />
        <Avatar shortName="xy" bgColor="var(--userShade6)" fontColor="var(--ink-inverse)" size="xl" withBorder />
        <Avatar placeholder />
        {/* Runs once, because the tests wait for all animations to finish. */}
        <SendingAnimation width={28} data-loop={undefined} />
        <SadFaceAnimation width="5.5rem" />
      </div>
      <ResizableArea
        handles="right"
        size={{ width }}
        minWidth={160}
        maxWidth="100%"
        onResize={({ width = 0 }) => setWidth(width)}
      >
        <TreeView aria-label="Kategorien" multiple data={categories} selected={selected} onChange={setSelected} />
      </ResizableArea>
    </div>
  )
}
