import { readdirSync } from 'node:fs';
import angular from 'angular-eslint';
import baseline from 'eslint-plugin-baseline-js';
import importX from 'eslint-plugin-import-x';
import tseslint from 'typescript-eslint';

// Imports point one way: app → pages → components → services → models.
const rooms = ['app', 'pages', 'components', 'services', 'models'];
const direction = rooms.flatMap((room, level) =>
  rooms.slice(0, level).map((above) => ({ target: `./src/${room}`, from: `./src/${above}` })),
);

// So do those within the services; what lies directly in their folder is below all of their rooms.
const serviceRooms = ['device', 'kept', 'organisation', 'navigation'];
const services = serviceRooms.flatMap((room, level) => [
  { target: './src/services/*.ts', from: `./src/services/${room}` },
  ...serviceRooms.slice(0, level).map((above) => ({
    target: `./src/services/${room}`,
    from: `./src/services/${above}`,
  })),
]);

// A feature may use another's requests and records, which lie directly in its folder. Its pages it opens by name.
const features = readdirSync('src/pages').flatMap((feature) => ({
  target: `./src/pages/${feature}/**/*`,
  from: [`./src/pages/!(${feature})/*/**/*`, `./src/pages/!(${feature})/*.page{,s}.ts`],
}));

// Newer, or missing somewhere in part, but the oldest browsers in .browserslistrc have what is used of them.
const knownToAll = [
  'abortsignal-timeout',
  'array-by-copy',
  'canvas-2d-willreadfrequently',
  'inert',
  'media-capture',
  'media-source',
  'resource-timing',
  'window',
];

export default tseslint.config(
  { ignores: ['dist', '.angular', 'android', 'ios', 'out-tsc', 'tools'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { 'import-x': importX },
    languageOptions: { parserOptions: { projectService: { allowDefaultProject: ['capacitor.config.ts'] } } },
    settings: { 'import-x/resolver': { node: { extensions: ['.ts'] } } },
    rules: {
      'import-x/no-restricted-paths': ['error', { zones: [...direction, ...services, ...features] }],
      '@typescript-eslint/no-floating-promises': 'error',
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/directive-selector': 'off',
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/**/*.spec.ts', 'src/**/*.testing.ts'],
    plugins: { baseline },
    rules: {
      // What may be missing would be read as "undefined".
      '@typescript-eslint/restrict-template-expressions': ['error', { allowNullish: false }],
      // What every browser had by the end of 2022 is in all that .browserslistrc names.
      'baseline/use-baseline': [
        'error',
        {
          available: 2022,
          includeWebApis: { preset: 'type-aware' },
          includeJsBuiltins: { preset: 'type-aware' },
          ignoreFeatures: knownToAll,
        },
      ],
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    rules: {
      // `button[scans]` draws its icon and names itself.
      '@angular-eslint/template/elements-content': ['error', { allowList: ['scans'] }],
    },
  },
);
