import { useEffect } from 'react'

const initialTitle = document.title
/** The titles of all open screens, the newest last. */
let claims: { title: string; priority: number }[] = []
let pending = false

/** Sets the title of the browser tab while the component is mounted. The highest priority wins, then the newest. */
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

/** Combines all changes of one turn: a page and its form often change together. */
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
