import css from './spinner.module.css'

interface SpinnerProps {
  readonly size?: number
  readonly stroke?: number
  readonly dataKey?: string
}

/** The turning arc that says "wait", in the colour of the text around it. */
export function Spinner({ size = 18, stroke = 1.8, dataKey }: SpinnerProps) {
  const radius = (size - stroke) / 2
  const round = 2 * Math.PI * radius
  return (
    <svg
      class={css.spinner}
      width={size}
      height={size}
      viewBox={`0 0 ${size} ${size}`}
      data-key={dataKey}
      aria-hidden="true"
    >
      <circle
        class={css.arc}
        cx={size / 2}
        cy={size / 2}
        r={radius}
        stroke-width={stroke}
        stroke-dasharray={`${round * 0.72} ${round}`}
      />
    </svg>
  )
}
