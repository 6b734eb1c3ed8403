/** How the browser came to this page. A reopened tab counts as "back_forward". */
export function wayToPage() {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return visit?.type ?? 'navigate'
}
