/** Where a picture comes from. */
export type ImageSource =
  | { readonly kind: 'memory'; readonly address: string }
  | { readonly kind: 'file'; readonly path: string }
  | { readonly kind: 'asset'; readonly path: string }
  | { readonly kind: 'network'; readonly url: string }
  /** Made when it is shown, such as a thumbnail. The id tells it from others. */
  | { readonly kind: 'made'; readonly id: string; readonly make: () => Promise<Blob> }
