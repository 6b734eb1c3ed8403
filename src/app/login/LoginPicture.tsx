export function LoginPicture({ className }: { className?: string }) {
  return (
    <svg className={className} viewBox="0 0 350 126" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
      <rect width="350" height="126" fill="var(--bgShade1)" />
      <g fill="var(--brand01)">
        <path opacity=".28" d="M0 84V66l44-26 38 24 52-44 40 36 34-18 62 34 38-20 42 22v10z" />
        <path opacity=".5" d="M0 84l96-24 46 14 52-26 50 24 46-12 60 24z" />
        <path opacity=".12" d="M0 84h350v42H0z" />
      </g>
      <g stroke="#fff" strokeWidth="1.5" strokeLinecap="round" opacity=".55">
        <path d="M118 94h88M92 103h54M170 103h66M138 112h50" />
      </g>
    </svg>
  )
}
