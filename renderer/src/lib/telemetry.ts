/** All that a page needs to report its failures and its speed. No call here fails its caller. */
export { addBreadcrumb, captureException } from './error-reports/reporting';
export {
  beginDesktopNavigation,
  desktopScreenCommitted,
  installDesktopPerformance,
  onDesktopPerformanceEnabled,
} from './performance/desktop-performance';
