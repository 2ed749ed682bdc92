/**
 * Draws a figure as a group of SVG shapes, for a caller that supplies the `svg` around it and its
 * place there. The mood picks one path for the eyes and one for the mouth from two tables, and the
 * other shapes stay the same.
 */
type Mood = 'glad' | 'asleep' | 'puzzled'

const eyes: Readonly<Record<Mood, string>> = {
  glad: 'M-13-1v3M13-1v3',
  asleep: 'M-18 1q5 5 10 0M8 1q5 5 10 0',
  puzzled: 'M-13-2v3M13-2v3',
}

/**
 * In SVG y grows downwards, so `q5 5 10 0` sags into a smile and `q5-5 10 0` arches into a frown.
 */
const mouths: Readonly<Record<Mood, string>> = {
  glad: 'M-5 10q5 5 10 0',
  asleep: 'M-2 11h4',
  puzzled: 'M-5 13q5-5 10 0',
}

/** The app's small companion with its headphones, about 84 wide around the origin. */
export const CompanionFigure = ({ mood }: { mood: Mood }) => (
  <g fill="none" stroke-linecap="round" stroke-linejoin="round">
    <path d="M-33-4c0-24 14-36 33-36s33 12 33 36" stroke="#1c9c55" stroke-width="5" />
    <path d="M-34 6c0-22 14-36 34-36S34-16 34 6c0 17-8 25-34 25S-34 23-34 6z" fill="#4fdb8d" />
    <path d="M-25-6c3-10 11-16 22-17" stroke="#a5f3c6" stroke-width="4" />
    <rect x="-42" y="-8" width="13" height="23" rx="6.5" fill="#ffcf5c" />
    <rect x="29" y="-8" width="13" height="23" rx="6.5" fill="#ffcf5c" />
    <path d={eyes[mood]} stroke="#12452b" stroke-width="4.5" />
    <path d={mouths[mood]} stroke="#12452b" stroke-width="2.6" />
    <g fill="#2fc274">
      <ellipse cx="-20" cy="10" rx="4.5" ry="2.8" />
      <ellipse cx="20" cy="10" rx="4.5" ry="2.8" />
    </g>
  </g>
)
