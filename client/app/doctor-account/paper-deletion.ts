/*
 * Texts for the question asked before a document is deleted, marked as dangerous.
 */
import type { ConfirmationTexts } from '@app/kit/modal/confirmation';

export const paperDeletion: ConfirmationTexts = {
  icon: 'warning sign',
  text: 'Ești sigur că vrei să ștergi documentul?',
  yes: 'Șterge',
  yesIcon: 'remove',
  isDangerous: true,
};
