/**
 * Each constant shares its name with a union type, so `ValueType.FLAT` is a value and `ValueType`
 * accepts just the listed strings.
 */
export const ValueType = { PERCENTAGE: 'PERCENTAGE', FLAT: 'FLAT' } as const;
export type ValueType = (typeof ValueType)[keyof typeof ValueType];

export const DiscountType = {
  USER: 'USER',
  AMBASSADOR: 'AMBASSADOR',
  REWARD: 'REWARD',
  DOCTOR: 'DOCTOR',
  ADMIN: 'ADMIN',
  MARKETING: 'MARKETING',
  AFFILIATE: 'AFFILIATE',
} as const;
export type DiscountType = (typeof DiscountType)[keyof typeof DiscountType];
