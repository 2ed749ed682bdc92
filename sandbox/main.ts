import { type FeatureModule, Sandbox, type SandboxOptions } from './core/sandbox'

const features = import.meta.glob<FeatureModule>('./*/feature.ts', { eager: true })

export const createSandbox = (options: SandboxOptions) => new Sandbox(features, options)
