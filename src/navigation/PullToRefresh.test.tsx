/*
 * Simulates pulls by touch events and watches the indicator, found by its `status` role. The store
 * reset is replaced by one that fails, which covers the threshold and the recovery from an error
 * in one run.
 */
import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client'
import { ApolloProvider } from '@apollo/client/react'
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { PullToRefresh } from './PullToRefresh.tsx'

it('reloads everything after a long pull and ends even if that fails', async () => {
  const client = new ApolloClient({ link: ApolloLink.empty(), cache: new InMemoryCache() })
  const reset = vi.spyOn(client, 'resetStore').mockRejectedValue(new Error('offline'))
  render(
    <ApolloProvider client={client}>
      <PullToRefresh>
        <p>Seite</p>
      </PullToRefresh>
    </ApolloProvider>,
  )
  const page = screen.getByText('Seite')
  const pull = (distance: number) => {
    fireEvent.touchStart(page, { touches: [{ clientY: 10 }] })
    fireEvent.touchMove(page, { touches: [{ clientY: 10 + distance }] })
    expect(screen.queryByRole('status')).not.toBeNull()
    fireEvent.touchEnd(page)
  }
  // From 10 to 209 is 199 pixels, one short of the threshold: the indicator shows during the pull
  // and goes on release.
  pull(199)
  expect(screen.queryByRole('status')).toBeNull()
  expect(reset).not.toHaveBeenCalled()
  pull(200)
  expect(reset).toHaveBeenCalledOnce()
  // The end of a refresh stays visible for a moment, so the indicator disappears only after a
  // wait.
  await waitFor(() => expect(screen.queryByRole('status')).toBeNull())
})
