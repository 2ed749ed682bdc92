import { Component, type ComponentChild } from 'preact'

interface DrawnOnceProps {
  /** What the content is made of. Only when one of these is another does it get drawn again. */
  readonly of: readonly unknown[]
  readonly render: () => ComponentChild
}

/** Keeps the rows of a long list from being drawn again whenever the list is. What changes in them must be reactive. */
export class DrawnOnce extends Component<DrawnOnceProps> {
  override shouldComponentUpdate({ of }: DrawnOnceProps): boolean {
    return of.some((part, at) => part !== this.props.of[at])
  }
  override render() {
    return this.props.render()
  }
}
