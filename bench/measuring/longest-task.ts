/** Runs in the page: the longest time that its thread is blocked in the 150 ms after an input. */
export async function longestTask([selector, text]: readonly [string, string?]): Promise<number> {
  const target = [...document.querySelectorAll<HTMLElement>(selector)].find((each) =>
    each.checkVisibility(),
  );
  if (!target) throw new Error(`Nothing matches ${selector}`);
  const start = performance.now();
  if (target instanceof HTMLInputElement) {
    target.select();
    document.execCommand('insertText', false, text);
  } else target.click();
  let longest = 0;
  for (let last = start; last - start < 150; last = performance.now()) {
    await new Promise((resolve) => setTimeout(resolve));
    longest = Math.max(longest, performance.now() - last);
  }
  return longest;
}
