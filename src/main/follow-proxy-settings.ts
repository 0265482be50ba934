import http from 'node:http';
import { logger } from './logger';

/**
 * Requests go through the proxy that the environment names, as those of other programs do; Node.js
 * alone would ignore it. It can do this from 24.14 on.
 */
export function followProxySettings({ ...env }: NodeJS.ProcessEnv): void {
  if (!('setGlobalProxyFromEnv' in http && typeof http.setGlobalProxyFromEnv === 'function'))
    return;
  const direct = env.no_proxy || env.NO_PROXY;
  env.no_proxy = ['localhost', '127.0.0.1', ...(direct ? [direct] : [])].join();
  try {
    http.setGlobalProxyFromEnv(env);
  } catch (error) {
    logger.warn('[Network] The proxy settings cannot be followed:', error);
  }
}
