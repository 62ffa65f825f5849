/** The device's keyboard takes its room from the page. The field that it writes into stays above it. */
export function keepFieldInSight(): void {
  window.addEventListener('resize', () => {
    const field = document.activeElement;
    if (field?.matches('input, textarea')) field.scrollIntoView({ block: 'nearest' });
  });
}
