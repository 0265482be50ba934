/*
 * Gives the performance recorder its access to the browser: clock, visibility, timers, frames,
 * long tasks and the way out to the main process. Whatever starts a timer, frame request or
 * observation returns the function that ends it.
 */
import type { RendererPerformanceEnvironment } from './recorder';

export const pageEnvironment: RendererPerformanceEnvironment = {
  now: () => performance.now(),
  visible: () => document.visibilityState === 'visible',
  send: (batch) => window.desktopApi?.desktopPerformanceSignal(batch),
  interval(callback, ms) {
    const timer = setInterval(callback, ms);
    return () => clearInterval(timer);
  },
  frame(callback) {
    const request = requestAnimationFrame(callback);
    return () => cancelAnimationFrame(request);
  },
  observeLongTasks(callback) {
    try {
      const observer = new PerformanceObserver((list) =>
        callback(list.getEntries().map(({ duration }) => duration)),
      );
      observer.observe({ type: 'longtask', buffered: false });
      return () => observer.disconnect();
    } catch {
      // Where observing throws, the recorder still gets a release to call and goes without long
      // tasks.
      return () => {};
    }
  },
  onVisibilityChange(callback) {
    document.addEventListener('visibilitychange', callback);
    return () => document.removeEventListener('visibilitychange', callback);
  },
};
