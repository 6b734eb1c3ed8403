/** The built file, fonts left out, is one object; its types describe the package. */
declare module 'pdfmake/build/pdfmake.min.js' {
  const generator: typeof import('pdfmake/build/pdfmake') & { setUrlResourceCaching: (isOn: boolean) => void }
  export default generator
}
