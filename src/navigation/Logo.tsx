/** The logo of the product in the colour of the surrounding text. */
export const Logo = ({ className }: { className?: string }) => (
  <svg className={className} viewBox="0 0 32 32" role="img" aria-label="tarnwell logo">
    <path d="M5 17.5 13.4 7l4.6 6 2.8-3.2L27 17.5z" fill="currentColor" />
    <path d="M7.5 20.5h17M11 24h10" stroke="currentColor" strokeWidth="1.8" strokeLinecap="round" opacity=".75" />
  </svg>
)
