import angular from 'angular-eslint';
import importX from 'eslint-plugin-import-x';
import tseslint from 'typescript-eslint';

// Imports point one way: app → pages → components → services → models.
const rooms = ['app', 'pages', 'components', 'services', 'models'];
const direction = rooms.flatMap((room, level) =>
  rooms.slice(0, level).map((above) => ({ target: `./src/${room}`, from: `./src/${above}` })),
);

export default tseslint.config(
  { ignores: ['dist', '.angular', 'android', 'ios', 'out-tsc', 'tools'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { 'import-x': importX },
    settings: { 'import-x/resolver': { node: { extensions: ['.ts'] } } },
    rules: {
      'import-x/no-restricted-paths': ['error', { zones: direction }],
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/directive-selector': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
);
