import { randomUUID } from 'node:crypto';
import { Refusal } from '../http/refusal';
import { html, type Reply } from '../http/reply';

export const CAPTCHA_PAGE = '/auth/captcha-page';

/**
 * What the page does: waits for a person's click, or by itself hands a token back, hands none
 * back, cancels, or nothing at all. `unavailable` is a server without captcha keys, `outside`
 * a page that tries to lead elsewhere and to open a window.
 */
export type CaptchaPage =
  'person' | 'solve' | 'no-token' | 'cancel' | 'idle' | 'unavailable' | 'outside';

const TEXTS = {
  de: { title: 'Kurze Prüfung', question: 'Bist du ein Mensch?', yes: 'Ja', no: 'Abbrechen' },
  en: { title: 'A short check', question: 'Are you human?', yes: 'Yes', no: 'Cancel' },
} as const;

const redirectTo = (address: string) =>
  `<script>location.href = ${JSON.stringify(address)}</script>`;

/** The captcha before a sign-in code is mailed. */
export class Captcha {
  /** Whether code requests need a solved challenge; `insist` rejects solved ones too. */
  demand: 'never' | 'next' | 'always' | 'insist' = 'never';
  page: CaptchaPage = 'person';
  readonly #tokens = new Set<string>();

  /** Passes a code request, or asks for a challenge. A solved one counts once. */
  check(token: string | undefined): void {
    if (this.demand === 'never') return;
    if (token !== undefined && this.#tokens.delete(token) && this.demand !== 'insist') {
      if (this.demand === 'next') this.demand = 'never';
      return;
    }
    throw new CaptchaDemand();
  }

  show(language: keyof typeof TEXTS): Reply {
    if (this.page === 'unavailable') return html('No captcha keys', 503);
    const { title, question, yes, no } = TEXTS[language];
    const body = this.#body(yes, no);
    return html(
      `<!doctype html><html lang="${language}"><meta charset="utf-8"><title>${title}</title>
<style>
body { font: 16px system-ui; display: grid; place-content: center; gap: 1rem; height: 90vh }
a { padding: .6rem 1rem; border: 1px solid; border-radius: .4rem; text-align: center }
</style><h1>${question}</h1>${body}</html>`,
    );
  }

  #body(yes: string, no: string): string {
    const done = `${CAPTCHA_PAGE}/done`;
    const cancel = `${CAPTCHA_PAGE}/cancel`;
    switch (this.page) {
      case 'solve':
        return redirectTo(this.#solved());
      case 'no-token':
        return redirectTo(done);
      case 'cancel':
        return redirectTo(cancel);
      case 'outside':
        return '<a id="out" href="https://elsewhere.example/">…</a><script>open("/auth")</script>';
      case 'person':
        return `<a id="solve" href="${this.#solved()}">${yes}</a><a id="cancel" href="${cancel}">${no}</a>`;
      default:
        return '';
    }
  }

  #solved(): string {
    const token = randomUUID();
    this.#tokens.add(token);
    return `${CAPTCHA_PAGE}/done#cf_turnstile_token=${token}`;
  }
}

/** Known to the client by its status and header alone. */
class CaptchaDemand extends Refusal {
  constructor() {
    super(403, 'AUTH_CAPTCHA_REQUIRED', 'Please solve the captcha first');
  }

  override reply(): Reply {
    const reply = super.reply();
    return { ...reply, headers: { ...reply.headers, 'X-Captcha-Page': CAPTCHA_PAGE } };
  }
}
