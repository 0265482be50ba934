import type { DevToolsSession } from '../browser/devtools-connection';
import { refuseBrowserKeys, refuseBrowserMenu } from '../page-scripts/browser-keys';

export interface FrameRules {
  readonly allowsDeveloperKeys: boolean;
  /** Our own pages replace the browser's context menu themselves. */
  readonly hasOwnMenu: boolean;
}

/**
 * Takes the browser's shortcuts and context menu from every frame of a page. Frames of other
 * sites and the PDF viewer run in processes of their own and have to be attached one by one.
 */
export async function guardFrames(session: DevToolsSession, rules: FrameRules): Promise<void> {
  session.on('Target.attachedToTarget', ({ sessionId }) => {
    const frame = session.child(sessionId);
    // It rejects when the frame detaches before it has responded.
    guardFrames(frame, { ...rules, hasOwnMenu: false }).catch(() => undefined);
    frame.attempt('Runtime.runIfWaitingForDebugger');
  });
  const menuCondition = rules.hasOwnMenu ? 'window !== top' : 'true';
  await Promise.all([
    session.send('Page.enable'),
    session.send('Page.addScriptToEvaluateOnNewDocument', {
      source: `(${refuseBrowserKeys})(${rules.allowsDeveloperKeys}, ${process.platform === 'darwin'});
        if (${menuCondition}) (${refuseBrowserMenu})()`,
      worldName: 'guards',
      runImmediately: true,
    }),
    session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
      filter: [{ type: 'iframe' }, { type: 'webview' }, { type: 'other' }],
    }),
  ]);
}
