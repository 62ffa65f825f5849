import scss from 'postcss-scss';

/** Styles inside a component's script. All else is blanked: lines keep their numbers. */
const inlineStyles = {
  ...scss,
  parse: (source, options) => {
    const parts = String(source).split(/(?<=styles:\s*)([`'])(.*?)\1/s);
    const styles = parts.map((part, index) => (index % 3 === 2 ? part : part.replace(/\S/g, ' ')));
    return scss.parse(styles.join(''), options);
  },
};

// Where one of these is missing, the page looks a little plainer and works as well.
const extras = [
  'properties.-webkit-tap-highlight-color',
  'properties.contain-intrinsic-height',
  'properties.contain-intrinsic-size',
  'properties.content-visibility',
  'properties.resize',
  'properties.text-wrap',
  'selectors.-webkit-search-cancel-button',
];

export default {
  plugins: ['stylelint-browser-compat'],
  overrides: [
    { files: '**/*.scss', customSyntax: scss },
    { files: '**/*.ts', customSyntax: inlineStyles },
  ],
  rules: {
    // Angular puts :host-context into words that every browser knows.
    'plugin/browser-compat': [
      true,
      { allow: { features: [...extras, 'selectors.host-context'], partialImplementation: true } },
    ],
  },
};
