/*
 * Provides the address and the HTML shell of a question window. The body is empty, and the styles
 * expect what is put in later: a `main` with a `section` for the texts and a `div` for the
 * buttons. The classes `warning`, `error` and `default` select the variants, and a paragraph
 * without text disappears. Brand name and colours are inserted once, when the module loads.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { APP_ORIGIN } from '../../page-address';

/**
 * The icon path in the markup starts at the root, so it resolves against the origin of this
 * address.
 */
export const QUESTION_ADDRESS = `${APP_ORIGIN}/question`;

/** The empty page of a question; its texts are put in as texts, never as markup. */
export const questionPage = `<!doctype html>
<html>
  <head>
    <meta charset="utf-8">
    <title>${BRAND_CONFIG.appName}</title>
    <link rel="icon" href="/renderer/icon.png">
    <style>
      :root { color-scheme: light dark; --accent: ${BRAND_CONFIG.accentColor}; }
      * { box-sizing: border-box; margin: 0; }
      html { background: light-dark(#fcfcfd, #1b1f23); }
      body {
        font: 15px/1.5 system-ui, sans-serif; color: light-dark(#1a222a, #f0f2f4);
        padding: 24px; overflow-wrap: anywhere;
      }
      main { display: grid; gap: 20px; }
      section { display: grid; gap: 8px; padding-left: 16px; border-left: 3px solid #4a78a8; }
      section.warning { border-color: #c18c43; }
      section.error { border-color: #b94a4a; }
      h1 { font-size: 17px; font-weight: 600; }
      p { color: light-dark(#515d69, #b1bac3); white-space: break-spaces; }
      p:empty { display: none; }
      main > div { display: flex; flex-wrap: wrap; justify-content: end; gap: 8px; }
      button {
        font: inherit; padding: 7px 16px; border-radius: 8px; border: 1px solid transparent;
        color: inherit; background: light-dark(#e8ecf0, #23282d);
      }
      button:hover { background: light-dark(#eceff3, #262b30); }
      button.default { color: ${BRAND_CONFIG.onAccentColor}; background: var(--accent); }
      button:focus-visible { outline: 2px solid var(--accent); outline-offset: 2px; }
    </style>
  </head>
  <body></body>
</html>
`;
