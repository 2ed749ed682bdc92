/**
 * Promises a port that was free when its probing server closed.
 */
export declare function freePort(): Promise<number>
