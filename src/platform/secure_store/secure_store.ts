/** Secrets that outlive the process, encrypted with a key that can't be exported. */
export interface SecureStore {
  read(key: string): Promise<string | undefined>
  write(key: string, value: string): Promise<void>
  delete(key: string): Promise<void>
}

export function memorySecureStore(): SecureStore {
  const map = new Map<string, string>()
  return {
    read: async (key) => map.get(key),
    write: async (key, value) => void map.set(key, value),
    delete: async (key) => void map.delete(key),
  }
}
