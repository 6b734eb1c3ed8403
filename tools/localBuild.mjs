/** The folder of builds for `npm start` and the tests. `dist/` only contains what `npm run build` has written. */
export const localBuild = 'node_modules/.build'
