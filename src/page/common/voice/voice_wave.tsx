const heights = [12, 18, 10, 20, 15, 18, 9, 16, 12]

/** Stands for a recording beside the button that plays it. */
export const VoiceWave = ({ dataKey }: { readonly dataKey: string }) => (
  <svg width="42" height="20" viewBox="0 0 42 20" fill="#23c562" data-key={dataKey} aria-hidden="true">
    {heights.map((height, at) => (
      <rect key={at} x={at * 5} y={10 - height / 2} width="2" height={height} rx="1" />
    ))}
  </svg>
)
