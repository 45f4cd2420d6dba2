import { typeByName } from '@model/rules/file-types';

/** Returns the chosen file, and clears the field, so that the user can choose the same file again. */
export function takeChosenFile(chooser: HTMLInputElement): File | undefined {
  const file = chooser.files?.[0];
  chooser.value = '';
  // Some browsers don't know the types of an iPhone's photos and videos.
  return file && !file.type ? new File([file], file.name, { type: typeByName(file.name) }) : file;
}
