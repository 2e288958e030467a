import type { CalculatorId } from '../content/records';
import type { CourseSave, SkillCounters } from '../state/course-save';

/** What the exercises report besides the figures that they are judged by. */
interface ReportedState {
  cost?: number;
  streak?: number;
}

/** The progress after a report of a calculator; the same record when it brings nothing new. */
export function afterReport(
  S: CourseSave,
  id: CalculatorId,
  state: ReportedState,
  isPassed: boolean,
  secondsOpen: number,
): CourseSave {
  const isFirstPass = isPassed && !S.widgets[id];
  const passed = isFirstPass
    ? {
        ...S,
        widgets: { ...S.widgets, [id]: true as const },
        M: { ...S.M, ...skillsShown(S.M, id, state, secondsOpen) },
      }
    : S;
  const { streak = 0 } = state;
  return id === 'scurve' && streak > S.M.sCurveBest ? { ...passed, M: { ...passed.M, sCurveBest: streak } } : passed;
}

function skillsShown(M: SkillCounters, id: CalculatorId, { cost }: ReportedState, secondsOpen: number) {
  switch (id) {
    case 'rel':
      return { relRight: M.relRight + 1 };
    case 'cpm':
      return { pathRight: M.pathRight + 1 };
    case 'cal':
      return { calRight: M.calRight + 1 };
    case 'dcma':
      return { dcmaRight: M.dcmaRight + 1 };
    case 'es':
      return { esFast: secondsOpen < 90 };
    case 'pert':
      return { pertClean: true };
    case 'crash':
      return { crashClean: cost !== undefined && cost < 350_000 };
    default:
      return {};
  }
}
