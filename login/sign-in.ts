/*
 * Wires up the sign-in page: its forms and buttons call the desktop bridge, and the answers become
 * messages or a change of step. Signing in by code goes from sendCode to the code form and then
 * through verifyMagicLink and completeLogin, while a password goes straight to login; both ways
 * run inside signIn. codeAddress links the two code steps, so verifying and resending use the
 * address of the last code and not what the field holds now. Listeners are registered before
 * loginReady is called.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import {
  CODE_NOT_SENT,
  captchaFailureText,
  captchaStateText,
  codeNotSentText,
  humanizeAuthError,
  refusalText,
} from './auth-messages';
import { MessageSlot } from './message-slot';
import { SlidingTabs } from './sliding-tabs';

const { api, desktopApi: bridge } = window;
if (!api || !bridge) throw new Error('This page works only inside the application');
/**
 * Only the captcha texts follow the page's language; the other sentences shown here are German.
 */
const language = document.documentElement.lang;

/**
 * The class is checked at run time, so the returned type holds. A missing id gives null, which
 * fails the same check and stops the script with the id in the error.
 */
function element<T extends HTMLElement>(id: string, kind: new () => T): T {
  const found = document.getElementById(id);
  if (!(found instanceof kind)) throw new Error(`The page has no ${id}`);
  return found;
}

const field = (id: string) => element(id, HTMLInputElement);
const button = (id: string) => element(id, HTMLButtonElement);
const form = (id: string) => element(id, HTMLFormElement);
const box = (id: string) => element(id, HTMLElement);

const messages = new MessageSlot(box('error'), box('success'));
const captchaStatus = box('captcha-status');
const tabs = new SlidingTabs(
  [button('tab-code'), button('tab-password')],
  [box('panel-code'), box('panel-password')],
  box('highlight'),
  box('panels'),
);

const UNFINISHED = 'Die Anmeldung konnte nicht abgeschlossen werden. Bitte versuche es erneut.';

/** The address that the last code went to. */
let codeAddress = '';

/**
 * Null and empty text both hide the line, so a captcha state without a wording clears it instead
 * of leaving an old one.
 */
function setCaptchaStatus(text: string | null): void {
  captchaStatus.textContent = text ?? '';
  captchaStatus.hidden = !text;
}

/** A request runs: its buttons are disabled, the page says so, and older messages are cleared. */
function busy(...buttons: readonly HTMLButtonElement[]): () => void {
  // Has to be read before rest(true), which may disable the very button that has the focus.
  const focused = document.activeElement;
  const rest = (resting: boolean) => {
    for (const each of buttons) each.disabled = resting;
    box('loading').hidden = !resting;
  };
  rest(true);
  messages.hide();
  // The caller runs this when the request is over. The focus goes back only if nothing else took
  // it meanwhile: after showCodeStep the code field has it and keeps it.
  return () => {
    rest(false);
    // A button loses the focus when it is disabled.
    if (document.activeElement === document.body && focused instanceof HTMLElement) focused.focus();
  };
}

const submitOf = (id: string): HTMLButtonElement => {
  const found = form(id).querySelector('button[type=submit]');
  if (!(found instanceof HTMLButtonElement)) throw new Error(`${id} has no submit button`);
  return found;
};

/**
 * Serves the first send and the resend, so it disables the buttons of both steps.
 */
const sendCode = async (address: string): Promise<void> => {
  const done = busy(submitOf('send-code'), button('resend'), button('change-address'));
  setCaptchaStatus(null);
  try {
    const response = await bridge.signInWithMagicLink(address);
    if (response.success) {
      showCodeStep(address);
      messages.showSuccess('Ein 6-stelliger Code wurde an deine E-Mail gesendet.');
    } else {
      // The code of a moment ago still works.
      if (response.code === 'AUTH_OTP_RESEND_COOLDOWN') showCodeStep(address);
      // captchaFailureText gives null for a code outside its table, and the refusal then gets its
      // wording from refusalText.
      messages.showError(
        captchaFailureText(response.code, language) ?? refusalText(response, CODE_NOT_SENT),
      );
    }
  } catch (error) {
    messages.showError(codeNotSentText(error));
  } finally {
    // Runs after success, refusal and error alike, so no captcha state outlives the request.
    setCaptchaStatus(null);
    done();
  }
};

function showCodeStep(address: string): void {
  codeAddress = address;
  button('change-address').textContent = `${address} ändern`;
  form('send-code').hidden = true;
  form('verify-code').hidden = false;
  // The form has to be shown first, because a field in a hidden form can't take the focus.
  field('code').focus();
}

/**
 * Leaves codeAddress as it is; the next showCodeStep overwrites it.
 */
function showAddressStep(): void {
  field('code').value = '';
  form('verify-code').hidden = true;
  form('send-code').hidden = false;
  field('code-email').focus();
}

/**
 * What differs between signing in by code and by password. The text in refused is the fallback for
 * an answer without success, the one in failed for a call that threw.
 */
interface SignInStep {
  readonly submit: HTMLButtonElement;
  readonly refused: string;
  readonly failed: string;
  run(): Promise<IpcResponse>;
  /** What to do with the entry that was refused. */
  retry?(): void;
}

/** After a success the main process swaps the windows: until then the page stays busy. */
async function signIn(step: SignInStep): Promise<void> {
  const done = busy(step.submit, button('change-address'));
  try {
    const response = await step.run();
    if (response.success) return;
    messages.showError(refusalText(response, step.refused));
  } catch (error) {
    messages.showError(humanizeAuthError(error, step.failed));
  }
  // Reached only after a refusal or an error, since a success has returned above with the buttons
  // still disabled.
  done();
  step.retry?.();
}

form('send-code').addEventListener('submit', (event) => {
  // Keeps the browser from submitting the form itself, which would load a page and lose the state
  // held here.
  event.preventDefault();
  const address = field('code-email');
  if (address.validity.valid) void sendCode(address.value.trim());
  else messages.showError('Bitte gib eine gültige E-Mail-Adresse ein');
});

button('resend').addEventListener('click', () => void sendCode(codeAddress));

form('verify-code').addEventListener('submit', (event) => {
  event.preventDefault();
  const code = field('code').value.trim();
  if (!/^\d{6}$/.test(code)) {
    messages.showError('Bitte gib den 6-stelligen Code ein');
    return;
  }
  void signIn({
    submit: submitOf('verify-code'),
    refused: 'Ungültiger Code. Bitte versuche es erneut.',
    failed: 'Bestätigung fehlgeschlagen. Bitte versuche es erneut.',
    // Two calls count as one step: completeLogin runs only once the code is verified, and the
    // first answer without success is the one that signIn words.
    run: async () => {
      const verified = await bridge.verifyMagicLink(codeAddress, code);
      if (!verified.success) return verified;
      console.info('Magic link verification successful — completing login');
      const completed = await bridge.completeLogin();
      if (completed.success) return completed;
      // The code was right, and is spent: what went wrong must not read as a wrong code.
      showAddressStep();
      // An answer with a code keeps it, so refusalText can look it up. Without one, UNFINISHED
      // becomes the reason, and the step's own fallback about an invalid code isn't used.
      return completed.code ? completed : { success: false, error: UNFINISHED };
    },
    // The field takes no more than six digits: the next ones replace the wrong ones.
    retry: () => field('code').select(),
  });
});

/** Copied from the e-mail, the code may come with spaces or words, which the field would cut. */
field('code').addEventListener('paste', (event) => {
  const text = event.clipboardData?.getData('text') ?? '';
  // Finds six digits in a row, split in the middle or spaced one by one: "Code: 123 456" gives
  // "123 456", which becomes 123456 below. The lookarounds turn down a longer run, so nothing is
  // cut out of 1234567.
  const [code] = /(?<!\d)(\d{3}\s?\d{3}|\d(\s+\d){5})(?!\d)/.exec(text) ?? [];
  // Without a match the browser pastes as usual.
  if (!code) return;
  event.preventDefault();
  field('code').value = code.replace(/\s/g, '');
});

/** A mistyped address gets no code. */
button('change-address').addEventListener('click', showAddressStep);

form('sign-in').addEventListener('submit', (event) => {
  event.preventDefault();
  const email = field('email').value.trim();
  // Not trimmed, unlike the address, because spaces can be part of a password.
  const password = field('password').value;
  if (!email || !password) {
    messages.showError('Bitte gib E-Mail und Passwort ein');
    return;
  }
  void signIn({
    submit: submitOf('sign-in'),
    refused: 'Anmeldung fehlgeschlagen. Bitte prüfe deine Zugangsdaten.',
    failed: 'Ein unerwarteter Fehler ist aufgetreten. Bitte versuche es erneut.',
    run: () => bridge.login(email, password),
  });
});

button('reset-password').addEventListener('click', async () => {
  const email = field('email').value.trim();
  if (!email.includes('@')) {
    messages.showError('Bitte gib zuerst deine E-Mail-Adresse ein');
    return;
  }
  try {
    const response = await bridge.resetPassword(email);
    if (response.success) element('reset-sent', HTMLDialogElement).showModal();
    else
      messages.showError(
        refusalText(response, 'E-Mail zum Zurücksetzen konnte nicht gesendet werden'),
      );
  } catch (error) {
    messages.showError(humanizeAuthError(error, 'Ein unerwarteter Fehler ist aufgetreten'));
  }
});

button('reset-seen').addEventListener('click', () =>
  element('reset-sent', HTMLDialogElement).close(),
);

button('minimize').addEventListener('click', () => void bridge.minimizeWindow());
button('close').addEventListener('click', () => void bridge.closeWindow());

// States come as events, apart from the answer that sendCode awaits.
api.on('auth:captcha-state', (_event, state) =>
  setCaptchaStatus(captchaStateText(state, language)),
);

/** Why the last session ended, or why a sign-in link was refused. */
bridge.onAuthMagicLinkError((failure) =>
  messages.keepError(
    refusalText({ success: false, ...failure }, 'Du wurdest abgemeldet. Bitte melde dich neu an.'),
  ),
);
// Comes after the listeners above, so whatever is sent in response finds them in place.
bridge.loginReady();

// Selected before the focus is set, because a field in an inert panel can't take it.
tabs.select(0);
field('code-email').focus();

// Signing in doesn't depend on the version, so a failure is only logged.
bridge
  .getAppVersion()
  .then((version) => {
    if (version) box('version').textContent = `v${version}`;
  })
  .catch((error) => console.error('Failed to read app version:', error));
