import type { FormControlConfig } from '../../components/custom-form-item/form-control-config';

/** A switch for `custom-form-item`, which says "Yes" or "No". */
export function yesNo(formControlName: string, label: string): FormControlConfig {
  return { formControlName, label, inputType: 'toggle', toggleLabels: ['Yes', 'No'] };
}
