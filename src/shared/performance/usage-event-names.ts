/*
 * Lists the names of the product usage events whose `apps` include `desktop`.
 */
import { PRODUCT_USAGE_EVENTS } from '../usage/catalogue';

export const DESKTOP_PERFORMANCE_CATALOGS: readonly string[] = Object.entries(PRODUCT_USAGE_EVENTS)
  .filter(([, { apps }]) => apps.includes('desktop'))
  .map(([name]) => name);
