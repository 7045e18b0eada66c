/** What a branch of the questionnaire depends on. These three tests differ on purpose. */
const is = (text: string) => (answer: string) => answer === text;
/**
 * Compares only the start, and with regard to case. `language.has` uses it with 'Yes', so 'Yes —
 * add a language' leads to `language.name`, and so would 'Yes, Igbo' in the person's own words.
 * 'Continue without adding one' and a lower-case 'yes' fail the test and follow `next` to
 * `employment.type`. The rest of that choice's label may be reworded freely as long as it still
 * begins with 'Yes'.
 */
const beginsWith = (text: string) => (answer: string) => answer.startsWith(text);
/**
 * Ignores case but wants the whole text: 'Not yet' and 'NOT YET' pass, 'Not yet.' with a full stop
 * doesn't. It stands at `project.has`, `achievement.has` and `orvanta.activity`, where the branch
 * leads past the details and `next` leads into them. So 'Tell it my way' or a freely worded answer
 * opens the details there, the reverse of `language.has`, where the branch is the way in.
 */
const isNotYet = (answer: string) => answer.toLowerCase() === 'not yet';

/**
 * One step of the questionnaire, as plain data apart from the test in `branch`. In the table below
 * each question sets exactly one of `inputOnly`, `photoStep` and `choices`, which the compiler
 * doesn't check, so a new question has to be written with care. `employment.more`,
 * `education.more`, `project.more`, `achievement.more` and `journey.complete` have no `fact`.
 * Their own keys then name the stored answers, and renaming such a key also changes where its
 * answer is found.
 */
interface Question {
  /** The context, above the question. */
  title: string;
  /** The question itself. */
  prompt: string;
  /** Answered with a text. */
  inputOnly?: true;
  /**
   * In the table this stands beside each `inputOnly` question and nowhere else, though the type
   * doesn't demand the pair. It holds a sample or a hint and is separate from the answer:
   * `language.name` suggests 'English, Igbo, Hausa' without offering them as `choices`.
   */
  placeholder?: string;
  /** Answered with photographs. */
  photoStep?: true;
  /** Answered with one of these. An empty list depends on earlier answers: see `choicesFor`. */
  choices?: readonly string[];
  /** Where the answer is kept. Without one, under the question's own key. */
  fact?: string;
  /**
   * The key of the question that follows when there is no `branch` or its test fails. At
   * `skills.more`, 'Add another skill' takes the branch to `skills.primary`, and any other answer
   * comes here, to `language.has`. The key may belong to another chapter, as from
   * `presence.photos` to `journey.beginning`. It is a plain string, so the compiler accepts a
   * misspelt one, and `nodeOf` shows the first question for a key it can't find.
   * `journey.complete` names itself, which ends the path.
   */
  next: string;
  /** Leads elsewhere after some answers. */
  branch?: { when: (answer: string) => boolean; next: string };
  /**
   * Where a loop begins: the facts of the last round, so that no new role is placed at an old
   * employer. Those by which chapters count as done stay.
   */
  forgets?: readonly string[];
}

/**
 * Groups questions that share a chapter name and a thread, so that neither has to be repeated at
 * each question. The grouping doesn't steer the path: a journey leaves a chapter only because some
 * `next` or `branch` names a key outside it. Moving a question to another chapter therefore
 * changes its labels and its place in the lists, but not when it is asked.
 */
interface Chapter {
  /**
   * Ends up in `MIREL_CHAPTERS` and on each node of the chapter. The name of the first chapter is
   * written out once more in `newJourney`, as `currentChapter`, so the two have to be changed
   * together. The same holds for its thread and `currentThread`.
   */
  chapter: string;
  /**
   * The default for the questions of this chapter, which a single question can replace with a
   * `thread` of its own. It is a separate label from `chapter`: 'Your Beginning' has the thread
   * 'Professional Identity'.
   */
  thread: string;
  /**
   * Keys have to be unique across all chapters, not just within one. They end up in a single
   * object, where a later duplicate silently replaces the earlier question. The part before the
   * dot doesn't tell the chapter: `journey.beginning` is in the second and `journey.complete` in
   * the last. A journey keeps its place as `currentNodeKey`, so after a key is renamed, a journey
   * stored with the old one opens at the first question. Keys that look like whole numbers would
   * be sorted to the front and break the written order.
   */
  nodes: Record<string, Question & { thread?: string }>;
}

/**
 * Taking each question once passes 39 of them. Declining at `language.has`, `project.has`,
 * `achievement.has` and `orvanta.activity` leaves out 4, 4, 3 and 1, so the shortest way has 27.
 * Six `.more` questions can lead back, each to a question with `forgets`. With languages, projects
 * and achievements that is the one after the opening question, which isn't asked again. A test
 * made with `is` repeats the label from `choices` letter for letter: if just one of the two is
 * reworded, the loop can't be chosen by its button and the answer falls through to `next`.
 */
const chapters: Chapter[] = [
  {
    chapter: 'Professional Presence',
    thread: 'Professional Projection',
    nodes: {
      'presence.title': {
        title: 'This is Business Media — your professional identity should introduce you properly.',
        prompt:
          'How would you like your professional title and name to appear to people who discover you?',
        inputOnly: true,
        placeholder: 'e.g. Dr. Engr. ADAEZE NWOSU (PhD Textile Science)',
        fact: 'professionalCaption',
        next: 'presence.address',
      },
      'presence.address': {
        title: 'You decide how professionals address you.',
        prompt: 'What is your preferred professional form of address?',
        inputOnly: true,
        placeholder: 'e.g. Dr. Nwosu, Engr. Adaeze, Chief Nwosu…',
        fact: 'professionalAddress',
        next: 'presence.gender',
      },
      'presence.gender': {
        title: 'Add gender only as you choose to identify it.',
        prompt: 'What is your gender?',
        choices: ['Male', 'Female', 'Prefer not to say'],
        fact: 'gender',
        next: 'presence.photos',
      },
      'presence.photos': {
        title: 'Dress the way you want to be addressed.',
        prompt:
          'Add up to three professional pictures and one corporate image. These help clients and professionals recognise the person behind the capability.',
        photoStep: true,
        fact: 'professionalImages',
        next: 'journey.beginning',
      },
    },
  },
  {
    chapter: 'Your Beginning',
    thread: 'Professional Identity',
    nodes: {
      'journey.beginning': {
        title: 'Every professional journey starts somewhere.',
        prompt: 'Which path best describes how your professional story began?',
        choices: [
          'Formal education',
          'Work experience',
          'Apprenticeship or family teaching',
          'Self-directed learning',
          'A mixture of these',
          'Tell it my way',
        ],
        fact: 'beginning',
        next: 'identity.field',
      },
      'identity.field': {
        title: 'Now let’s name the world you work in.',
        prompt: 'What profession or field do you identify with most strongly?',
        choices: [
          'Biology',
          'Technology',
          'Business',
          'Fashion & Tailoring',
          'Engineering',
          'Healthcare',
          'Education',
          'Creative work',
          'Tell it my way',
        ],
        fact: 'profession',
        next: 'identity.depth',
      },
      'identity.depth': {
        title: 'That field has many directions.',
        prompt: 'Which part of it most closely describes your own professional path?',
        choices: [],
        fact: 'specialisation',
        next: 'skills.primary',
      },
    },
  },
  {
    chapter: 'Skills & Craft',
    thread: 'Practical Capability',
    nodes: {
      'skills.primary': {
        title: 'Your ability deserves more than a job title.',
        prompt:
          'What skill, trade, craft or practical capability would you like people to know you for?',
        inputOnly: true,
        placeholder:
          'e.g. Bespoke tailoring, welding, electrical installation, hair braiding, software development…',
        fact: 'skill',
        next: 'skills.depth',
        forgets: ['skill', 'skillDepth'],
      },
      'skills.depth': {
        title: 'Show what that skill really means in your hands.',
        prompt:
          'What can you actually do with this skill? Be as expressive and specific as you need.',
        inputOnly: true,
        placeholder:
          'Describe the work you can perform, techniques, problems you solve, tools and methods you use…',
        fact: 'skillDepth',
        next: 'skills.experience',
      },
      'skills.experience': {
        title: 'Experience gives capability context.',
        prompt: 'How did you learn it, how long have you practised it, and where have you used it?',
        inputOnly: true,
        placeholder:
          'Apprenticeship, self-taught, family trade, workplace, years of practice, customers or jobs…',
        fact: 'skillExperience',
        next: 'skills.more',
      },
      'skills.more': {
        title: 'People are rarely defined by one ability.',
        prompt: 'Would you like to add another skill, trade, craft or area of practical knowledge?',
        choices: ['Add another skill', 'Continue to languages'],
        fact: 'skillMore',
        branch: { when: is('Add another skill'), next: 'skills.primary' },
        next: 'language.has',
      },
    },
  },
  {
    chapter: 'Languages & Communication',
    thread: 'Languages',
    nodes: {
      'language.has': {
        title: 'Communication itself can be a professional capability.',
        prompt: 'Would you like to add a language you use?',
        choices: ['Yes — add a language', 'Continue without adding one'],
        fact: 'languageChoice',
        branch: { when: beginsWith('Yes'), next: 'language.name' },
        next: 'employment.type',
      },
      'language.name': {
        title: 'Let’s identify the language.',
        prompt: 'Which language is this?',
        inputOnly: true,
        placeholder: 'e.g. English, Igbo, Hausa, Yoruba, French, Nigerian Pidgin…',
        fact: 'language',
        next: 'language.abilities',
        forgets: ['language', 'languageAbilities'],
      },
      'language.abilities': {
        title: 'Knowing a language can mean different things.',
        prompt:
          'What can you do in this language? Include speaking, reading, writing, transcription, translation or interpretation where applicable.',
        inputOnly: true,
        placeholder:
          'e.g. Speak fluently; read and write; transcribe audio; interpret English ↔ Hausa…',
        fact: 'languageAbilities',
        next: 'language.use',
      },
      'language.use': {
        title: 'Give that ability professional context.',
        prompt: 'How confidently do you use it, and where have you used it in real situations?',
        inputOnly: true,
        placeholder:
          'Describe proficiency and practical use with customers, work, teaching or documentation…',
        fact: 'languageUse',
        next: 'language.more',
      },
      'language.more': {
        title: 'Your language profile can contain every language you actually use.',
        prompt: 'Would you like to add another language?',
        choices: ['Add another language', 'Continue to experience'],
        fact: 'languageMore',
        branch: { when: is('Add another language'), next: 'language.name' },
        next: 'employment.type',
      },
    },
  },
  {
    chapter: "Where You've Worked",
    thread: 'Experience & Practice',
    nodes: {
      'employment.type': {
        title: 'Work takes many forms.',
        prompt: 'What kind of experience would you like to add?',
        choices: [
          'Employee role',
          'My own business / trade',
          'Contract / freelance work',
          'Apprenticeship / practical work',
          'Research / technical work',
          'Volunteer / community work',
          'Internship / industrial training',
          'Tell it my way',
        ],
        fact: 'employmentType',
        next: 'employment.organisation',
        forgets: ['employmentType', 'employmentOrganisation', 'employmentRole', 'employmentPeriod'],
      },
      'employment.organisation': {
        title: 'Give this experience its setting.',
        prompt:
          'Where did you do this work? This can be a company, workshop, business, market, client base, institution or independent practice.',
        inputOnly: true,
        placeholder: 'Enter the organisation, business, workshop, clients or work setting…',
        fact: 'employmentOrganisation',
        next: 'employment.role',
      },
      'employment.role': {
        title: 'What was your place in the work?',
        prompt: 'What role, trade, position or responsibility did you hold?',
        inputOnly: true,
        placeholder: 'e.g. Master Tailor, Electrician, Founder, Laboratory Scientist…',
        fact: 'employmentRole',
        next: 'employment.period',
      },
      'employment.period': {
        title: 'Place this experience on your timeline.',
        prompt: 'When did you do this work?',
        inputOnly: true,
        placeholder: 'e.g. 2019–2023, 2024–Present, seasonal work since 2018…',
        fact: 'employmentPeriod',
        next: 'employment.contribution',
      },
      'employment.contribution': {
        title: 'The title is only the beginning.',
        prompt: 'What did you actually do, make, repair, manage, deliver, teach or improve there?',
        inputOnly: true,
        placeholder:
          'Describe your actual responsibilities, services, workmanship, achievements and contribution…',
        fact: 'employmentContribution',
        next: 'employment.more',
      },
      'employment.more': {
        title: 'A professional life can contain many forms of practice.',
        prompt: 'Would you like to add another work experience, business, client practice or role?',
        choices: ['Add another experience', 'Continue to learning'],
        branch: { when: is('Add another experience'), next: 'employment.type' },
        next: 'education.type',
      },
    },
  },
  {
    chapter: 'Learning & Development',
    thread: 'Education, Training & Learning',
    nodes: {
      'education.type': {
        title: 'Learning happens in many places.',
        prompt: 'What kind of education, training or learning would you like to add?',
        choices: [
          'Apprenticeship / trade learning',
          'Vocational / technical training',
          'Workplace training',
          'Professional course',
          'Certification programme',
          'College / Polytechnic',
          'University study',
          'Self-directed learning',
          'Community / family teaching',
          'Tell it my way',
        ],
        fact: 'educationType',
        next: 'education.institution',
        forgets: ['educationType', 'educationInstitution', 'educationQualification'],
      },
      'education.institution': {
        title: 'Where did this learning happen?',
        prompt:
          'Name the school, institution, trainer, master craftsperson, organisation or learning setting.',
        inputOnly: true,
        placeholder:
          'e.g. workshop/master, technical college, university, training institute, employer…',
        fact: 'educationInstitution',
        next: 'education.qualification',
      },
      'education.qualification': {
        title: 'Describe what you learned or earned.',
        prompt:
          'What qualification, degree, trade, certification, programme or body of knowledge did you complete or pursue?',
        inputOnly: true,
        placeholder:
          'e.g. apprenticeship, trade test, ND, HND, B.Sc, PGD, M.Sc, PhD, professional course…',
        fact: 'educationQualification',
        next: 'education.period',
      },
      'education.period': {
        title: 'Place this learning on your timeline.',
        prompt: 'When did this learning happen?',
        inputOnly: true,
        placeholder: 'e.g. 2012–2016, 2021, ongoing…',
        fact: 'educationPeriod',
        next: 'education.more',
      },
      'education.more': {
        title: 'One qualification should never hide the rest of your learning.',
        prompt:
          'Would you like to add another qualification, apprenticeship, course, training or learning experience?',
        choices: ['Add another learning experience', 'Continue to projects'],
        branch: { when: is('Add another learning experience'), next: 'education.type' },
        next: 'project.has',
      },
    },
  },
  {
    chapter: "What You've Built",
    thread: 'Projects & Portfolio',
    nodes: {
      'project.has': {
        title: 'Professional stories become memorable through what people create.',
        prompt:
          'Is there a project, product, service, business or body of work you want represented?',
        choices: ['Yes — add one', 'Not yet', 'Tell it my way'],
        fact: 'projectChoice',
        branch: { when: isNotYet, next: 'achievement.has' },
        next: 'project.name',
      },
      'project.name': {
        title: 'Let’s give it an identity.',
        prompt: 'What is the project, product, service, business or work called?',
        inputOnly: true,
        placeholder: 'Enter its name or a clear description…',
        fact: 'projectName',
        next: 'project.role',
        forgets: ['projectName', 'projectRole', 'projectOutcome'],
      },
      'project.role': {
        title: 'Now your part in it.',
        prompt: 'What was your role or contribution?',
        inputOnly: true,
        placeholder: 'Describe what you personally did…',
        fact: 'projectRole',
        next: 'project.outcome',
      },
      'project.outcome': {
        title: 'What changed because of the work?',
        prompt: 'What result, outcome or value came from it?',
        inputOnly: true,
        placeholder: 'Describe the result, impact or current status…',
        fact: 'projectOutcome',
        next: 'project.more',
      },
      'project.more': {
        title: 'One project should not hide the rest of your work.',
        prompt:
          'Would you like to add another project, product, service, business or body of work?',
        choices: ['Add another project', 'Continue to achievements'],
        branch: { when: is('Add another project'), next: 'project.name' },
        next: 'achievement.has',
      },
    },
  },
  {
    chapter: 'Your Achievements',
    thread: 'Achievements',
    nodes: {
      'achievement.has': {
        title: 'Some moments deserve to stand out.',
        prompt:
          'Do you have an achievement, recognition, milestone or certification you want included?',
        choices: ['Yes — add one', 'Not yet', 'Tell it my way'],
        fact: 'achievementChoice',
        branch: { when: isNotYet, next: 'orvanta.activity' },
        next: 'achievement.detail',
      },
      'achievement.detail': {
        title: 'Tell the achievement as it actually happened.',
        prompt: 'What did you achieve or receive?',
        inputOnly: true,
        placeholder: 'Describe the achievement, recognition or milestone…',
        fact: 'achievement',
        next: 'achievement.when',
        forgets: ['achievement', 'achievementWhen'],
      },
      'achievement.when': {
        title: 'Let’s position that milestone.',
        prompt: 'When did it happen, and who recognised or issued it if relevant?',
        inputOnly: true,
        placeholder: 'e.g. 2025 — awarded by…, completed in…',
        fact: 'achievementWhen',
        next: 'achievement.more',
      },
      'achievement.more': {
        title: 'Professional milestones can happen more than once.',
        prompt:
          'Would you like to add another achievement, recognition, milestone or certification?',
        choices: ['Add another achievement', 'Continue to Orvanta journey'],
        branch: { when: is('Add another achievement'), next: 'achievement.detail' },
        next: 'orvanta.activity',
      },
    },
  },
  {
    chapter: 'Your Orvanta Journey',
    thread: 'Orvanta Journey',
    nodes: {
      'orvanta.activity': {
        title: 'Your professional identity can also grow through Orvanta.',
        prompt:
          'Is there professional activity inside Orvanta that should become part of this journey?',
        choices: ['Yes — I have relevant Orvanta activity', 'Not yet', 'Tell it my way'],
        fact: 'orvantaChoice',
        branch: { when: isNotYet, next: 'journey.complete' },
        next: 'orvanta.detail',
      },
      'orvanta.detail': {
        title: 'We’ll keep user statements separate from Orvanta-verified evidence.',
        prompt: 'Which Orvanta activity are you referring to?',
        inputOnly: true,
        placeholder: 'Describe the activity; Orvanta will verify system evidence separately…',
        fact: 'orvantaDetail',
        next: 'journey.complete',
      },
      'journey.complete': {
        thread: 'Professional Story Review',
        title: 'You have reached your Professional Story Review.',
        prompt: 'Review what you have shared before deciding what happens next.',
        choices: ['Preview My Professional Story', 'Review or add to a chapter', 'Finish for now'],
        next: 'journey.complete',
      },
    },
  },
];

/**
 * A question that carries its chapter and thread with it, so that whoever has a key needs one
 * lookup and no search through the chapters. The key itself isn't part of it and has to be kept
 * alongside, as `currentNodeKey` does in a journey. A lookup in `MIREL_JOURNEY_NODES` can give
 * undefined, because the key may come from a stored journey, and `nodeOf` covers that case with
 * the first question.
 */
export interface MirelJourneyNode extends Question {
  /**
   * Taken from the surrounding chapter for each question. Unlike `thread`, it has no counterpart
   * that a question could set, so `journey.complete` stays in 'Your Orvanta Journey' although its
   * thread differs.
   */
  chapter: string;
  /**
   * The question's own thread if it has one, otherwise that of the chapter: `orvanta.detail` gets
   * 'Orvanta Journey', `journey.complete` gets 'Professional Story Review'. This rests on
   * `...node` being spread last when the nodes are built. Spread first, it would lose its thread
   * to the chapter's.
   */
  thread: string;
}

/**
 * Nine names in the order of the array, from 'Professional Presence' to 'Your Orvanta Journey',
 * worked out once when the module loads. Reordering the chapters changes this list and the order
 * of `MIREL_JOURNEY_NODES`, but the path through the questions stays as the `next` keys have it.
 */
export const MIREL_CHAPTERS: readonly string[] = chapters.map(({ chapter }) => chapter);

/** By key, in the order of a journey that takes every question once. */
export const MIREL_JOURNEY_NODES: Readonly<Partial<Record<string, MirelJourneyNode>>> =
  Object.fromEntries(
    chapters.flatMap(({ chapter, thread, nodes }) =>
      Object.entries(nodes).map(([key, node]) => [key, { chapter, thread, ...node }]),
    ),
  );
