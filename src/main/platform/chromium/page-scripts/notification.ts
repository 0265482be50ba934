export interface PageNotification {
  readonly title: string;
  readonly body: string;
  readonly silent: boolean;
  readonly icon: string;
}

/**
 * Shows a notification of the operating system; returns true when it was clicked. Runs beside a
 * page; sent there as text, so it uses nothing from outside itself.
 */
export function notify({ title, ...options }: PageNotification): Promise<boolean> {
  return new Promise((resolve) => {
    const notification = new Notification(title, options);
    const close = () => notification.close();
    const settle = (clicked: boolean) => {
      removeEventListener('pagehide', close);
      resolve(clicked);
    };
    // The system would go on showing it, after a sign-out to the next account's user.
    addEventListener('pagehide', close);
    notification.onclick = () => {
      close();
      settle(true);
    };
    notification.onclose = () => settle(false);
    notification.onerror = () => settle(false);
  });
}

/** Draws a count onto the window's icon, or takes it away. */
export async function showBadge(count: number): Promise<void> {
  const link = document.querySelector<HTMLLinkElement>('link[rel~="icon"]');
  if (!link) return;
  link.dataset.plain ??= link.href;
  const plain = link.dataset.plain;
  if (count === 0) {
    link.href = plain;
    return;
  }
  const icon = new Image();
  icon.src = plain;
  await icon.decode();
  const size = 64;
  const canvas = document.createElement('canvas');
  canvas.width = size;
  canvas.height = size;
  const context = canvas.getContext('2d');
  if (!context) return;
  context.drawImage(icon, 0, 0, size, size);
  context.fillStyle = '#B94A4A';
  context.beginPath();
  context.arc(44, 20, 20, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = 'white';
  context.font = 'bold 28px system-ui';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillText(count > 9 ? '9+' : String(count), 44, 22);
  link.href = canvas.toDataURL();
}
