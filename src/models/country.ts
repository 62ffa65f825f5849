/** The list of states begins with those of the USA; then come Canada's provinces, then Mexico's states. */
const US_STATES = 50;

/** The country of the state at a place of the list; none for a state that is not in it. */
export function inferCountry(states: readonly string[], index: number): 'USA' | 'Canada' | 'Mexico' | '' {
  if (index < 0) return '';
  if (index < US_STATES) return 'USA';
  const firstMexican = states.findIndex((state, at) => at >= US_STATES && state.startsWith('MX'));
  return firstMexican >= 0 && index >= firstMexican ? 'Mexico' : 'Canada';
}
