import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { followOtherWindows } from './follow-other-windows';

export type NotificationCategory =
  'messages' | 'tasks' | 'client_activity' | 'surveys' | 'sync_status';

/** The markets whose food can be searched, in the order they are offered. */
export const FOOD_MARKET_COUNTRIES = ['DE', 'CY', 'CH'] as const;
export type FoodMarketCountry = (typeof FOOD_MARKET_COUNTRIES)[number];

export const FOOD_MARKET_LABEL_KEYS = {
  DE: 'settings.foodMarket.de',
  CY: 'settings.foodMarket.cy',
  CH: 'settings.foodMarket.ch',
} as const satisfies Record<FoodMarketCountry, string>;

export interface AppSettings {
  notificationsEnabled: boolean;
  notificationSound: boolean;
  notificationCategories: Record<NotificationCategory, boolean>;
  quietHoursEnabled: boolean;
  /** `HH:mm` */
  quietHoursFrom: string;
  quietHoursTo: string;
  /** A consent that the server keeps. */
  promotionalEnabled: boolean;
  syncOnStartup: boolean;
  syncIntervalMinutes: number;
  startMinimized: boolean;
  autoUpdate: boolean;
  showWelcomeOnStartup: boolean;
  defaultDashboard: 'trainer' | 'portfolio';
  /** Kept here because an owner, who has no clients of their own, would otherwise start empty. */
  clientListShowOnlyMine: boolean;
  dateFormat: 'MM/DD/YYYY' | 'DD/MM/YYYY' | 'YYYY-MM-DD';
  timeFormat: '12h' | '24h';
  /** Any two-letter code; staple foods show in every market. */
  foodMarketCountry: string;
  /** What the server searches; the filters of a result list never write it. */
  showUnverifiedFoods: boolean;
}

export const DEFAULT_SETTINGS: AppSettings = {
  notificationsEnabled: true,
  notificationSound: true,
  notificationCategories: {
    messages: true,
    tasks: true,
    client_activity: true,
    surveys: true,
    sync_status: false,
  },
  quietHoursEnabled: false,
  quietHoursFrom: '22:00',
  quietHoursTo: '08:00',
  promotionalEnabled: false,
  syncOnStartup: true,
  syncIntervalMinutes: 5,
  startMinimized: false,
  autoUpdate: true,
  showWelcomeOnStartup: true,
  defaultDashboard: 'trainer',
  clientListShowOnlyMine: false,
  dateFormat: 'DD/MM/YYYY',
  timeFormat: '24h',
  foodMarketCountry: 'DE',
  showUnverifiedFoods: true,
};

export interface SettingsState extends AppSettings {
  updateSettings(settings: Partial<AppSettings>): void;
  toggleNotificationCategory(category: NotificationCategory): void;
  resetToDefaults(): void;
}

/** What the person at this machine prefers; it lasts until they sign out. */
export const useSettingsStore = create<SettingsState>()(
  persist(
    (set) => ({
      ...DEFAULT_SETTINGS,
      updateSettings: (settings) => set(settings),
      toggleNotificationCategory: (category) =>
        set(({ notificationCategories: categories }) => ({
          notificationCategories: { ...categories, [category]: !categories[category] },
        })),
      resetToDefaults: () => set(DEFAULT_SETTINGS),
    }),
    { name: 'quorvandel-settings' },
  ),
);

followOtherWindows(useSettingsStore);
