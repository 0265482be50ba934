/** Start argument of every window of ours, followed by `=1` in a packaged build, else `=0`. */
export const APP_PACKAGED_ARG = '--quorvandel-app-packaged';

/** Anything but `=1` counts as false. */
export function readAppPackagedArg(startArguments: readonly string[]): boolean {
  const given = startArguments.find((argument) => argument.startsWith(`${APP_PACKAGED_ARG}=`));
  return given === `${APP_PACKAGED_ARG}=1`;
}
