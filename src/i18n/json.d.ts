declare module '*.json?others' {
  const texts: Record<string, string>
  export default texts
}
