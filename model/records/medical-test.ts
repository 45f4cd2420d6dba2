export interface BilingualText {
  ro: string;
  en: string;
}

/** A test of the catalogue that patients can send for interpretation. */
export interface MedicalTest {
  _id: string;
  /** Order in the catalogue. */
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
  /** A name of `SupportedInterpretationTypes`. */
  name?: BilingualText;
  /** In lei (`ro`) and in euro (`en`). */
  price?: { ro: number; en: number };
  /** The doctor's part, lei. */
  fee?: number;
  /** Class names of an icon. */
  icon?: string;
}

/** Other interpretations of a test, for the doctors it lists. */
export interface MedicalTestVariant {
  _id: string;
  name?: string;
  interpretation?: InterpretationType[];
  doctorsList?: string[];
}
