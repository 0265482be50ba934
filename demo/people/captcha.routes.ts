/*
 * Serves the captcha page, in German for `lang=de` and in English for anything else, a missing
 * `lang` included.
 */
import { openRoute } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { CAPTCHA_PAGE } from './captcha';

export const routes: RouteFamily = ({ captcha }) => [
  openRoute(`GET ${CAPTCHA_PAGE}`, ({ request }) =>
    captcha.show(request.query.get('lang') === 'de' ? 'de' : 'en'),
  ),
];
