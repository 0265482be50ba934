/** Two tabs whose highlight and contents slide; only the active content can be used. */
export class SlidingTabs {
  constructor(
    private readonly tabs: readonly HTMLElement[],
    private readonly panels: readonly HTMLElement[],
    private readonly highlight: HTMLElement,
    private readonly area: HTMLElement,
  ) {
    tabs.forEach((tab, index) => {
      tab.addEventListener('click', () => this.select(index));
      tab.addEventListener('keydown', (event) => {
        if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
        // Wraps round at both ends. Adding tabs.length - 1 steps back by one without a negative
        // remainder: with two tabs, ArrowLeft on index 0 gives (0 + 1) % 2 = 1.
        const next = (index + (event.key === 'ArrowRight' ? 1 : tabs.length - 1)) % tabs.length;
        this.select(next);
        tabs[next]?.focus();
      });
    });
  }

  select(active: number): void {
    const tab = this.tabs[active];
    if (!tab) return;
    this.tabs.forEach((other, index) => {
      other.setAttribute('aria-selected', String(index === active));
      // The Tab key stops only at the active tab; the arrow keys reach the other one.
      other.tabIndex = index === active ? 0 : -1;
    });
    this.panels.forEach((panel, index) => {
      panel.classList.toggle('active', index === active);
      panel.inert = index !== active;
      // The sign of the distance picks the side: with panel 1 active, panel 0 waits at -100% and
      // panel 1 sits at 0%.
      panel.style.transform = `translateX(${Math.sign(index - active) * 100}%)`;
    });
    this.highlight.style.transform = `translateX(${active * 100}%)`;
    // Laid out before it is revealed: the first positioning isn't animated.
    if (this.area.offsetWidth > 0) this.area.classList.add('placed');
  }
}
