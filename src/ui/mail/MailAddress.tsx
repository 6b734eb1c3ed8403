/** An email address that first breaks before its "@" if it does not fit on one line. */
export function MailAddress({ address }: { address: string }) {
  const [account, ...host] = address.split('@')
  return (
    <>
      {account}
      <wbr />
      {host.length > 0 && `@${host.join('@')}`}
    </>
  )
}
