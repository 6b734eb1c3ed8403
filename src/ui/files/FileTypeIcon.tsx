import css from './FileTypeIcon.module.css'

/** A file icon with the type as its label. The colour depends on the kind of file. */
export function FileTypeIcon({ fileType }: { fileType: string }) {
  const type = fileType.toUpperCase()
  return (
    <span className={css.sheet} data-kind={kinds[type]}>
      <span className={css.ribbon}>{type}</span>
    </span>
  )
}

const kinds = Object.fromEntries(
  Object.entries({
    text: ['DOC', 'DOCX', 'TXT'],
    sheet: ['XLS', 'XLSX', 'CSV'],
    pdf: ['PDF'],
    film: ['MP4', 'WMV'],
    picture: ['JPG', 'JPEG', 'PNG', 'GIF', 'TIFF', 'BMP'],
  }).flatMap(([kind, types]) => types.map((type) => [type, kind])),
)
