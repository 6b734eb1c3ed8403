import { useEffect } from 'react'

const initialTitle = document.title
/** Who wants to name the browser's tab, the newest last. */
let claims: { title: string; priority: number }[] = []
let pending = false

/** Names the browser's tab for as long as the calling screen is shown; the highest priority wins, then the newest. */
export function useDocumentTitle(title: string, { priority = 0 } = {}) {
  useEffect(() => {
    const claim = { title, priority }
    claims.push(claim)
    scheduleUpdate()
    return () => {
      claims = claims.filter((other) => other !== claim)
      scheduleUpdate()
    }
  }, [title, priority])
}

/** One update for all changes of a turn: a page and its form often change together. */
function scheduleUpdate() {
  if (pending) return
  pending = true
  setTimeout(() => {
    pending = false
    const highest = Math.max(...claims.map(({ priority }) => priority))
    const title = claims.findLast(({ priority }) => priority === highest)?.title ?? initialTitle
    if (document.title !== title) document.title = title
  })
}
