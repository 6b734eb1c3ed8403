/** The logo of the product in the colour of the surrounding text. */
export const Logo = ({ className }: { className?: string }) => (
  <svg className={className} viewBox="0 0 32 32" role="img" aria-label="tarnwell logo">
    <path d="M4 17 13 5l5 6.5L21 8l7 9z" fill="currentColor" />
    <path d="M6 20h20M10 24h12M14 28h4" stroke="currentColor" strokeWidth="2" strokeLinecap="round" opacity=".75" />
  </svg>
)
