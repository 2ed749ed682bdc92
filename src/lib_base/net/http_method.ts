/**
 * Limits a request's method to five lower-case words, at compile time only.
 */
export type HttpMethod = 'get' | 'post' | 'put' | 'patch' | 'delete'
