import { BRANDS, type BrandConfig, type FlavorId } from './brands';

declare global {
  /** Replaced by the bundler with the flavour that is being built. */
  const __FLAVOR__: FlavorId;
}

export const BRAND_CONFIG: BrandConfig = BRANDS[__FLAVOR__];
