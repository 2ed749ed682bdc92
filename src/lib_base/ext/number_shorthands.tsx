/*
 * Builds a spacer and text styles from plain numbers, which `px` turns into pixel lengths.
 */
import type { CSSProperties } from 'preact'
import { px } from './px'

/** An empty box of this height. */
export const vGap = (height: number) => <div style={{ flex: 'none', height: px(height) }} />

export const tsNormal = (size: number): CSSProperties => ({ fontSize: px(size) })

export const tsEmphasis = (size: number): CSSProperties => ({ fontSize: px(size), fontWeight: 500 })
