/**
 * The two brand flavours of the application, one table. A build picks one of them
 * (`QUORVANDEL_FLAVOR`) and reads everything that differs from here.
 */
export interface BrandConfig {
  readonly flavorId: 'quorvandel' | 'tallowbrink';
  readonly appName: string;
  readonly brandName: string;
  readonly apiBaseUrl: string;
  /** Where clients buy the offers of the marketplace. */
  readonly storefrontUrl: string;
  /** Publishes the update policy. */
  readonly releaseHostUrl: string;
  readonly supportEmail: string;
  readonly updateFeedUrl?: string;
  /** Fill of the one primary thing in view, and the text colour used on it. */
  readonly accentColor: string;
  readonly onAccentColor: string;
  readonly features: Readonly<Record<'aiChat' | 'marketplace', boolean>>;
}

export type FlavorId = BrandConfig['flavorId'];

export const BRANDS: Readonly<Record<FlavorId, BrandConfig>> = {
  quorvandel: {
    flavorId: 'quorvandel',
    appName: 'Quorvandel',
    brandName: 'Quorvandel',
    apiBaseUrl: 'https://api.quorvandel.example',
    storefrontUrl: 'https://www.quorvandel.example',
    releaseHostUrl: 'https://releases.quorvandel.example',
    updateFeedUrl: 'https://releases.quorvandel.example/app-updates/quorvandel/stable',
    supportEmail: 'support@quorvandel.example',
    accentColor: '#FF5860',
    onAccentColor: '#14171a',
    features: { aiChat: true, marketplace: true },
  },
  tallowbrink: {
    flavorId: 'tallowbrink',
    appName: 'Tallowbrink',
    brandName: 'Tallowbrink',
    apiBaseUrl: 'https://api.tallowbrink.example',
    storefrontUrl: 'https://www.tallowbrink.example',
    releaseHostUrl: 'https://releases.tallowbrink.example',
    updateFeedUrl: 'https://releases.tallowbrink.example/app-updates/tallowbrink/stable',
    supportEmail: 'support@tallowbrink.example',
    accentColor: '#4C8DFF',
    onAccentColor: '#14171a',
    features: { aiChat: true, marketplace: false },
  },
};

export function isFlavorId(value: unknown): value is FlavorId {
  return typeof value === 'string' && Object.hasOwn(BRANDS, value);
}
