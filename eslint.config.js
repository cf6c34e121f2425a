const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');
const prettier = require('eslint-plugin-prettier/recommended');

// Each folder may import what stands before it, never what stands after.
const app = [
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
  'family',
  'milestones',
  'insights',
  'shelf',
  'places',
  'log',
  'settings',
  'plan',
  'home',
  'book',
  'scan',
  'sets',
  'shell',
  'routes',
];
const service = [
  'catalogue',
  'core',
  'family',
  'content',
  'account',
  'books',
  'contributions',
  'plans',
  'words',
  'imports',
  'export',
  'statements',
  'merging',
  'sync',
  'web',
  'sample',
];
const rooms = [
  'outside',
  'evaluation',
  'search',
  'same-book',
  'photos',
  'identify',
  'reports',
  'sets',
];

const inOrder = (root, folders, message) =>
  folders.slice(0, -1).map((folder, at) => ({
    target: `${root}/${folder}`,
    from: folders.slice(at + 1).map((later) => `${root}/${later}`),
    message: `This folder stands before the other: ${message}`,
  }));

const zones = [
  ...inOrder('./src', app, 'declare a slot here and fill it from there.'),
  ...inOrder('./service', service, 'what both need belongs in it.'),
  ...inOrder('./service/books', rooms, 'what both need belongs in it.'),
];

// Screens open each other by address. Only the route at an address imports its screen.
const screens = {
  target: './src/!(routes)/**',
  from: './src/**/*-screen.tsx',
  message: 'Only a route imports a screen.',
};

const forgottenTx = {
  selector:
    "CallExpression[callee.property.name='withTransaction'] > ArrowFunctionExpression AwaitExpression > CallExpression:not(:has(Identifier[name='tx']))",
  message: 'Hand on `tx`: whatever works without it waits for the end of this transaction.',
};

// An INSERT without names of columns fails if somebody goes back to this version after a newer one
// has added columns to the table.
const unnamedColumns = {
  selector:
    'Literal[value=/INTO \\w+\\s+(VALUES|SELECT)/], TemplateElement[value.raw=/INTO \\w+\\s+(VALUES|SELECT)/]',
  message: 'Name the columns: a later version may have added some.',
};

const lookBehind = {
  selector: 'Literal[raw=/\\(\\?<[=!]/], TemplateElement[value.raw=/\\(\\?<[=!]/]',
  message: 'Do without look-behind: Safari before 16.4 can’t read a script that has it.',
};

const missing = 'Phones lack it: their engine knows less than browsers and Node.js.';
const MISSING_ON_PHONES = [
  { property: 'toSorted', message: missing },
  { object: 'Object', property: 'groupBy', message: missing },
  { object: 'Map', property: 'groupBy', message: missing },
  { object: 'Array', property: 'fromAsync', message: missing },
  {
    object: 'Intl',
    allowProperties: ['Collator', 'DateTimeFormat', 'NumberFormat'],
    message: missing,
  },
];

const badShapes = [
  {
    selector:
      'ExpressionStatement > AwaitExpression > CallExpression[callee.name=/^(isSure|confirmLoss|confirmScopeChange|wantsTo[A-Z].*)$/]',
    message: 'Hear the answer: whoever says no must keep what they have.',
  },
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
  {
    selector:
      "JSXAttribute[name.name='style'] Property[key.name='pointerEvents'] Literal[value=/^box-/]",
    message:
      'Set it as a property, or use `TouchThrough`: browsers lose it in a style that changes.',
  },
  {
    selector:
      "JSXOpeningElement:has(JSXAttribute[name.name='accessibilityRole'][value.value='button']) > JSXAttribute[name.name='aria-selected']",
    message:
      'Spread `asChosen(…)` of `@/platform/as-chosen`: browsers tell of no selected buttons.',
  },
];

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
      'import/no-restricted-paths': ['error', { zones: [...zones, screens] }],
      'no-restricted-syntax': ['error', forgottenTx, unnamedColumns, ...badShapes],
      // The compiler checks imports by itself.
      'import/namespace': 'off',
      'import/no-unresolved': 'off',
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/no-unused-vars': [
        'error',
        { args: 'after-used', argsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
    },
  },
  {
    // If an `await` is forgotten, nobody notices when the call fails.
    files: ['{src,service}/**/*.{ts,tsx}'],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: __dirname } },
    rules: {
      // The compiler knows these names from tests and browsers. So it doesn't notice if somebody
      // uses one of them without having declared a variable.
      'no-restricted-globals': ['error', 'pending', 'fail', 'name', 'event', 'status', 'length'],
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
    },
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    rules: {
      'no-restricted-syntax': ['error', forgottenTx, unnamedColumns, lookBehind, ...badShapes],
    },
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['**/*.web.*', '**/*.test.*'],
    rules: { 'no-restricted-properties': ['error', ...MISSING_ON_PHONES] },
  },
  {
    // Inside a transaction, tests may also wait for other work, which `forgottenTx` refuses.
    files: ['**/*.test.*'],
    rules: { 'no-restricted-syntax': ['error', ...badShapes] },
  },
  {
    // Tests of the service may also import from later folders, such as the sample family.
    files: ['service/**/*.test.ts'],
    rules: { 'import/no-restricted-paths': 'off' },
  },
  {
    files: ['scripts/**', 'service/**', 'tests/**', '*.config.js'],
    languageOptions: { globals: require('globals').node },
  },
]);
