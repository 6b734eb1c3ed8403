import { expect, test, vi } from 'vitest'
import { readDeployment } from './deployment.ts'

test('valid settings of the host page apply, and the console names the invalid ones', () => {
  const complaints = vi.spyOn(console, 'error').mockImplementation(() => {})
  const given = {
    configuration: 'staging',
    discoveryOrigin: 'https://discovery.example/path',
    errorReportAddress: 'http://reports.example/1',
    analyticsKey: 'secret',
    analyticsAddress: 'http://localhost:8080/usage',
    mapOrigin: 'http://maps.example',
    shareAddress: 'https://share.example/app',
    mapKey: '',
    colour: 'red',
  }
  expect(readDeployment(JSON.stringify(given))).toEqual({
    configuration: 'staging',
    analyticsAddress: 'http://localhost:8080/usage',
    shareAddress: 'https://share.example/app',
  })
  expect(complaints.mock.calls.join('\n')).toMatch(
    /"discoveryOrigin" must be an https origin.*\n.*"errorReportAddress".*\n.*"analyticsKey".*\n.*"mapOrigin".*\n.*"colour" is unknown/,
  )

  expect(readDeployment('{ "configuration": "staging", }')).toEqual({})
  expect(complaints).toHaveBeenCalledTimes(6)
  expect(readDeployment(undefined)).toEqual({})
})
