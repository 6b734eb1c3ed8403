/** The package has no types for its built file without fonts, which exports one object. */
declare module 'pdfmake/build/pdfmake.min.js' {
  const generator: typeof import('pdfmake/build/pdfmake') & { setUrlResourceCaching: (isOn: boolean) => void }
  export default generator
}
