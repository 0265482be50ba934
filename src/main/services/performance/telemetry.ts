/** All that the rest of the main process needs to report its speed, its use and its failures. */
export {
  beginDesktopPerformance,
  finishPerformanceStartup,
  getSyncDiagnosticPerformance,
  measureDesktopPerformance,
} from './desktop-performance';
export {
  addBreadcrumb,
  reportEvent,
  reportException,
  reportingUser,
  reportMessage,
  type StackFrame,
} from './error-reports/reporting';
export {
  reportMainUsageFeature,
  reportSignIn,
  usageAuthLogout,
  usageAuthScope,
} from './main-usage';
