/** Stands for the content check of a real back end. */
export const isForbidden = (text: string): boolean => text.includes('违规')
