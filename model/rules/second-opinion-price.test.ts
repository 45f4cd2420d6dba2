/*
 * Checks the price lines of a question with several extras. Three images at 10 each give 30, the
 * tests add up to 50 + 70 = 120, and extras that are absent or false get no line.
 */
import { expect, test } from 'vitest';
import { PriceTier1 } from '../tables/prices';
import { secondOpinionLines } from './second-opinion-price';

test('a second opinion costs as much as a new question with the same extras', () => {
  const file = { uuid: 'a' };
  const question = {
    _id: 'Q',
    type: { priority: true, extendedChars: false },
    files: [file, file, file],
    video: file,
    medicalTests: [{ price: 50 }, { price: 70 }],
  };
  const lines = secondOpinionLines(question, { priceSettings: { ...PriceTier1, basePrice: 60 } });
  expect(lines).toEqual([
    { item: 'question', price: 60 },
    { item: 'priority', price: 10 },
    { item: 'images', price: 30, count: 3 },
    { item: 'video', price: 20 },
    { item: 'medicalTests', price: 120, count: 2 },
  ]);
});
