import { noContent } from '../http/reply';
import { type RouteName, route } from '../http/routes';
import type { RouteFamily } from '../route-family';

const REPORTS: readonly RouteName[] = [
  'POST /api/v1/product-analytics/events',
  'POST /api/v2/staff/activity/app-opened',
  'POST /api/v2/staff/activity/search-events',
];

/** Routes that only take reports. Nothing is stored: tests find the bodies in the journal. */
export const routes: RouteFamily = () => REPORTS.map((name) => route(name, () => noContent));
