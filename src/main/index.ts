import { BRAND_CONFIG } from '@shared/brand-config';

console.log(BRAND_CONFIG.appName);
