import type { WindowPage } from './desktop';

/** The packaged pages have an origin that exists only inside the application's browser. */
export const APP_ORIGIN = 'https://app.localhost';

/** Files of the pages, below `out/` and below the origin alike. */
export const APP_PAGES = {
  window: 'renderer/index.html',
  'sign-in': 'login/index.html',
} as const;

export type AppPage = keyof typeof APP_PAGES;

export function appPageAddress(page: AppPage, fragment = ''): string {
  return `${APP_ORIGIN}/${APP_PAGES[page]}${fragment && `#${fragment.replace(/^#/, '')}`}`;
}

export function pageAddress(page: WindowPage): string {
  return page.kind === 'app' ? appPageAddress(page.page, page.fragment) : page.url;
}

/** Exactly this page's file, whatever its fragment. */
export function isAppPageAddress(address: string, page: AppPage): boolean {
  return address.split('#', 1)[0] === appPageAddress(page);
}
