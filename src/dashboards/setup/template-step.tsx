/*
 * Asks for the name of a new dashboard and the template that it starts from. Built-in templates,
 * the user's own and the blank one are brought into one shape and drawn as a single group of radio
 * lines. The caller holds both answers and hears of each change at once.
 */
import { useId } from 'react';
import { counted } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { dashboardTemplates } from '../../core/reports/dashboard/templates';
import { Field } from '../../ui/controls/fields';
import { ChoiceLine } from './choice-line';

interface TemplateStepProps {
  /**
   * May stay empty, as the wizard then makes a name from the template.
   */
  name: string;
  onName: (name: string) => void;
  /** The id of a built-in template, of one of the user's own, or "blank". */
  template: string;
  onTemplate: (template: string) => void;
  ownTemplates: readonly Dashboard[];
}

export function TemplateStep({ name, onName, template, onTemplate, ownTemplates }: TemplateStepProps) {
  const group = useId();
  // The id marks the checked line and is its key, so it has to be unique across all three sources.
  const choices = [
    ...dashboardTemplates,
    ...ownTemplates.map(({ id, name, widgets }) => ({
      id,
      name,
      hint: `${counted(widgets.length, 'widget')} (my template)`,
    })),
    { id: 'blank', name: 'Blank dashboard', hint: 'Build it from the widget gallery' },
  ];
  return (
    <>
      <Field label="Dashboard name">
        <input
          value={name}
          placeholder="e.g. Monthly progress report"
          onChange={({ target }) => onName(target.value)}
        />
      </Field>
      <div className="choice-lines short" role="radiogroup" aria-label="Template">
        {choices.map(({ id, name, hint }) => (
          <ChoiceLine
            key={id}
            group={group}
            name={name}
            hint={hint}
            checked={id === template}
            onChoose={() => onTemplate(id)}
          />
        ))}
      </div>
    </>
  );
}
