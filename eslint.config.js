const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');
const prettier = require('eslint-plugin-prettier/recommended');

// Each folder may import what stands before it, never what stands after.
const layers = [
  'constants',
  'platform',
  'lib',
  'strings',
  'store',
  'capsule',
  'api',
  'sync',
  'ui',
  'jobs',
  'shelf',
  'scan',
  'book',
  'editing',
  'places',
  'log',
  'plan',
  'family',
  'insights',
  'milestones',
  'settings',
  'shell',
  'routes',
];

const zones = layers.slice(0, -1).map((layer, at) => ({
  target: `./src/${layer}`,
  from: layers.slice(at + 1).map((later) => `./src/${later}`),
  message: `src/${layer} stands below this folder: declare a slot there and fill it from above.`,
}));

module.exports = defineConfig([
  { ignores: ['dist/', '.expo/', 'expo-env.d.ts', 'node_modules/', 'android/', 'ios/', 'assets/'] },
  expo,
  prettier,
  {
    files: ['**/*.{ts,tsx}'],
    settings: {
      'import/resolver': { typescript: { project: './tsconfig.json' } },
    },
    rules: {
      'import/no-restricted-paths': ['error', { zones }],
      'import/no-cycle': ['error', { ignoreExternal: true }],
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'SpreadElement > ObjectExpression, ArrayExpression > SpreadElement > ArrayExpression, JSXSpreadAttribute > ObjectExpression',
          message: 'Write the entries themselves instead of spreading a literal.',
        },
        {
          selector:
            'CallExpression[callee.name=/^use(AnimatedStyle|AnimatedProps|DerivedValue)$/] :matches(MemberExpression[property.name="value"], CallExpression > MemberExpression.callee[property.name="get"]) > MemberExpression.object',
          message:
            'Take the shared value out first: phones copy to another thread whatever a style names, and fail at text boxes and views.',
        },
      ],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { args: 'after-used', argsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
    },
  },
  {
    files: ['scripts/**', 'service/**', 'tests/**', '*.config.js'],
    languageOptions: { globals: require('globals').node },
  },
]);
