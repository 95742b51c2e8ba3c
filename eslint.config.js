/*
 * Lints the project and enforces its layering. The rooms list is the single source for the import
 * rules: arrows derives one config block from each room after the first. Those blocks are spread
 * in near the end of the exported list, where a later entry overrides an earlier one for the same
 * rule and file.
 */
import { join } from 'node:path'
import ts from 'typescript-eslint'
import vue from 'eslint-plugin-vue'
import { createNodeResolver, importX } from 'eslint-plugin-import-x'
import prettier from 'eslint-config-prettier'

// Imports point one way: app → pages → areas → components → composables → common → platform.
const rooms = ['app', 'pages', 'areas', 'components', 'composables', 'common', 'platform']
/**
 * Because slice(1) shifts the index by one, slice(0, index + 1) gives the rooms before this one.
 * For areas the index is 1, so app and pages are forbidden. Pages also may not import each other.
 * The patterns match the @/ alias, so a relative import is not caught here.
 */
const arrows = rooms.slice(1).map((room, index) => ({
  // Lessons came from elsewhere: their pages have a folder of their own.
  files: [room, ...(room === 'pages' ? ['other'] : [])].map(folder => `src/${folder}/**/*.{ts,vue}`),
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: [...rooms.slice(0, index + 1), ...(room === 'pages' ? ['pages'] : [])].map(
              r => `@/${r}/**`,
            ),
            message: `src/${room} must not know this room`,
          },
        ],
      },
    ],
  },
}))

/**
 * Order matters: the shared presets come first, the project's own rules override them, and
 * prettier stands last to switch off formatting rules that the earlier entries turned on.
 */
export default ts.config(
  { ignores: ['dist', 'dist-phone', 'android', 'ios', 'node_modules', '.sandbox', 'test-results'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    plugins: { 'import-x': importX },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-undef': 'off',
    },
  },
  {
    files: ['src/**/*.{ts,vue}', 'sandbox/**/*.ts'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    settings: {
      'import-x/extensions': ['.ts', '.vue'],
      'import-x/parsers': { '@typescript-eslint/parser': ['.ts'], 'vue-eslint-parser': ['.vue'] },
      'import-x/resolver-next': [
        createNodeResolver({
          extensions: ['.ts', '.vue', '.js'],
          alias: { '@': [join(import.meta.dirname, 'src')] },
        }),
      ],
    },
    rules: { 'import-x/no-cycle': ['error', { ignoreExternal: true }] },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/platform/**', 'src/**/*.test.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...['localStorage', 'indexedDB', 'navigator', 'fetch', 'XMLHttpRequest'].map(name => ({
          name,
          message: 'Only src/platform touches the browser and the phone.',
        })),
      ],
      'no-restricted-syntax': [
        'error',
        {
          selector: "NewExpression[callee.name='Date'][arguments.length=0]",
          message: 'Use today() from @/platform/clock.',
        },
        {
          selector: "CallExpression[callee.object.name='Date'][callee.property.name='now']",
          message: 'Use now() from @/platform/clock.',
        },
      ],
    },
  },
  ...arrows,
  prettier,
)
