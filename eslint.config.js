/*
 * Sets the lint rules for TypeScript files and the client's templates, and keeps imports between
 * folders going one way. Within the client's shared layers a folder may import from itself and
 * those after it in the list; the model may not import from the client or the platform, nor the
 * platform from the client.
 */
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import tseslint from 'typescript-eslint';

const importDirection = (folders, forbidden) => ({
  files: folders.map((folder) => `${folder}/**/*.ts`),
  rules: { 'no-restricted-imports': ['error', { patterns: [{ regex: forbidden }] }] },
});

/**
 * Where entries overlap, the later import rule replaces the earlier one's patterns, so each must
 * be complete. For kit, at index 1, the pattern allows kit, pipes, i18n and data, and thus refuses
 * frame, features and services.
 */
export default defineConfig(
  { ignores: ['dist/', '.angular/', 'node_modules/', 'client/public/'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...tseslint.configs.stylistic],
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_' }],
      '@typescript-eslint/no-empty-function': 'off',
    },
  },
  {
    files: ['client/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-class-suffix': 'off',
      // Some outputs have names that begin with "on".
      '@angular-eslint/no-output-on-prefix': 'off',
      '@angular-eslint/prefer-on-push-component-change-detection': 'error',
    },
  },
  {
    files: ['client/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    // A component can add the element's content, which the rule can't see.
    rules: { '@angular-eslint/template/elements-content': 'off' },
  },
  // Within the client: frame → features → services → kit → pipes → i18n → data.
  { ...importDirection(['client/app'], '^@app/frame/'), ignores: ['client/app/frame/'] },
  ...['services', 'kit', 'pipes', 'i18n', 'data'].map((folder, at, layers) =>
    importDirection([`client/app/${folder}`], `^@app/(?!(${layers.slice(at).join('|')})/)`),
  ),
  {
    files: ['client/app/**/*.ts'],
    ignores: ['**/*.test.ts', 'client/app/data/browser-storage.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'Identifier[name=/^(localStorage|sessionStorage)$/], MemberExpression > Identifier[name=cookie]',
          message: 'Browsers may refuse it: use data/browser-storage.ts.',
        },
      ],
    },
  },
  importDirection(['model'], '^@app/|/client/|/platform/'),
  importDirection(['platform'], '^@app/|/client/'),
);
