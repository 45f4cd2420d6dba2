export interface BilingualText {
  ro: string;
  en: string;
}

export interface MedicalTest {
  _id: string;
  index?: number;
  name?: BilingualText;
  subtypes?: MedicalTestSubtype[];
  interpretation?: InterpretationType[];
  variants?: MedicalTestVariant[];
}

export interface MedicalTestSubtype {
  _id: string;
  index?: number;
  name?: BilingualText;
}

export interface InterpretationType {
  _id: string;
  /** One of the names in `SupportedInterpretationTypes`. */
  name?: BilingualText;
  /** `ro` is in lei. */
  price?: { ro: number; en: number };
  /** The doctor's fee in lei. */
  fee?: number;
  /** The CSS classes of the icon. */
  icon?: string;
}

/** Special settings of a medical test for the doctors in `doctorsList`. */
export interface MedicalTestVariant {
  _id: string;
  name?: string;
  interpretation?: InterpretationType[];
  doctorsList?: string[];
}
