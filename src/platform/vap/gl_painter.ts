import type { Area, VapLayout } from './vap_layout'
import type { VapPainter } from './vap_painter'

const vertexShader = `
attribute vec2 corner;
uniform vec4 colorArea, opacityArea;
varying vec2 colorAt, opacityAt;
void main() {
  colorAt = colorArea.xy + corner * colorArea.zw;
  opacityAt = opacityArea.xy + corner * opacityArea.zw;
  gl_Position = vec4(corner.x * 2.0 - 1.0, 1.0 - corner.y * 2.0, 0, 1);
}`

const fragmentShader = `
precision mediump float;
uniform sampler2D frame;
varying vec2 colorAt, opacityAt;
void main() {
  float opacity = texture2D(frame, opacityAt).r;
  gl_FragColor = vec4(texture2D(frame, colorAt).rgb * opacity, opacity);
}`

/** Lets the graphics processor do the work. */
export class GlPainter implements VapPainter {
  readonly element = document.createElement('canvas')
  readonly #gl: WebGLRenderingContext
  readonly #program: WebGLProgram
  #layout: VapLayout | undefined
  #room = { width: 1, height: 1 }

  /** Throws when there is no graphics processor to draw with. */
  constructor() {
    const gl = this.element.getContext('webgl', { antialias: false, depth: false })
    const program = gl?.createProgram()
    if (!gl || !program) throw new Error('no WebGL')
    if (isImitated(gl)) {
      release(gl)
      throw new Error('no graphics processor')
    }
    this.#gl = gl
    this.#program = program
    attach(gl, program, gl.VERTEX_SHADER, vertexShader)
    attach(gl, program, gl.FRAGMENT_SHADER, fragmentShader)
    gl.linkProgram(program)
    gl.useProgram(program)

    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer())
    gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([0, 0, 1, 0, 0, 1, 1, 1]), gl.STATIC_DRAW)
    const corner = gl.getAttribLocation(program, 'corner')
    gl.enableVertexAttribArray(corner)
    gl.vertexAttribPointer(corner, 2, gl.FLOAT, false, 0, 0)

    gl.bindTexture(gl.TEXTURE_2D, gl.createTexture())
    // A video's sides are no powers of two, which allows only these.
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE)
  }

  setLayout(layout: VapLayout): void {
    this.#layout = layout
    this.#setArea('colorArea', layout.colors, layout)
    this.#setArea('opacityArea', layout.opacity, layout)
    this.#fit()
  }

  resize(width: number, height: number): void {
    this.#room = { width, height }
    this.#fit()
  }

  draw(video: HTMLVideoElement): void {
    const gl = this.#gl
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGB, gl.RGB, gl.UNSIGNED_BYTE, video)
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4)
  }

  clear(): void {
    this.#gl.clear(this.#gl.COLOR_BUFFER_BIT)
  }

  dispose(): void {
    this.element.remove()
    release(this.#gl)
  }

  /** Draws as many pixels as there is room for, but never more than the video has. */
  #fit(): void {
    const { width, height } = this.#layout?.colors ?? this.#room
    const scale = Math.min(1, this.#room.width / width, this.#room.height / height)
    const [w, h] = [Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale))]
    // Even the same size would wipe the canvas.
    if (this.element.width === w && this.element.height === h) return
    this.element.width = w
    this.element.height = h
    this.#gl.viewport(0, 0, w, h)
  }

  #setArea(name: string, { x, y, width, height }: Area, { videoWidth, videoHeight }: VapLayout): void {
    const at = this.#gl.getUniformLocation(this.#program, name)
    this.#gl.uniform4f(at, x / videoWidth, y / videoHeight, width / videoWidth, height / videoHeight)
  }
}

function attach(gl: WebGLRenderingContext, program: WebGLProgram, type: number, source: string): void {
  const shader = gl.createShader(type)
  if (!shader) return
  gl.shaderSource(shader, source)
  gl.compileShader(shader)
  gl.attachShader(program, shader)
}

function isImitated(gl: WebGLRenderingContext): boolean {
  const names = gl.getExtension('WEBGL_debug_renderer_info')
  return /swiftshader|llvmpipe|software/i.test(names ? gl.getParameter(names.UNMASKED_RENDERER_WEBGL) : '')
}

/** Browsers allow few contexts, and collect a forgotten one late. */
const release = (gl: WebGLRenderingContext) => gl.getExtension('WEBGL_lose_context')?.loseContext()
